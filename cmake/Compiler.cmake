# How everything is compiled and linked. SANITIZE is set by the presets.
set(SANITIZE "" CACHE STRING "Sanitizers, as -fsanitize= takes them")
option(QUICK "Compile for a debugger, without optimising, and the game a folder at a time" OFF)

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(CMAKE_ENABLE_EXPORTS ON) # call stacks in the log show names

add_compile_options(-Wall -Wextra -Wnon-virtual-dtor -Woverloaded-virtual -Wextra-semi -Wredundant-move
  -Wno-missing-field-initializers)
if(CMAKE_CXX_COMPILER_ID STREQUAL GNU)
  # g++ 12 finds -Wrestrict in every "text" + string.
  add_compile_options(-Wno-restrict -fpch-preprocess)
endif()

if(SANITIZE)
  # Instrumented code raises false warnings, and the plain build has already judged the source.
  add_compile_options(-O1 -g1 -fno-omit-frame-pointer -fsanitize=${SANITIZE} -fno-sanitize-recover=all)
  add_link_options(-fsanitize=${SANITIZE})
else()
  add_compile_options(-Werror)
  if(QUICK)
    add_compile_options(-O0 -g)
  else()
    add_compile_options(-O2 -g1)
  endif()
  if(CMAKE_CXX_COMPILER_ID STREQUAL GNU)
    # What the optimiser only guesses at stays a warning: g++ 12 is often wrong there.
    add_compile_options(-Wno-error=maybe-uninitialized -Wno-error=array-bounds
      -Wno-error=stringop-overflow -Wno-error=stringop-overread -Wno-error=dangling-pointer
      -Wno-error=use-after-free -Wno-error=free-nonheap-object -Wno-error=mismatched-new-delete)
  endif()
endif()

# Checkouts in different folders share one cache; precompiled headers need the sloppiness and -fpch-preprocess.
find_program(CCACHE ccache)
if(CCACHE)
  if(NOT QUICK) # there a debugger would show the sources of another checkout
    set(any_folder CCACHE_NOHASHDIR=1)
  endif()
  set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} ${any_folder}
    CCACHE_SLOPPINESS=pch_defines,time_macros CCACHE_INODECACHE=1 ${CCACHE})
endif()

# precompile(TARGET [HEADER...]) or precompile(TARGET REUSE_FROM OTHER): the standard headers that most sources need.
function(precompile target)
  if("${ARGV1}" STREQUAL REUSE_FROM)
    target_precompile_headers(${target} REUSE_FROM ${ARGV2})
  else()
    target_precompile_headers(${target} PRIVATE <algorithm> <cstdint> <filesystem> <functional> <map> <memory> <optional>
      <string> <string_view> <unordered_map> <vector> ${ARGN})
  endif()
endfunction()

# compile_by_folder(TARGET): the sources of a folder as one, so that the headers they share are read once. That takes a
# third of the time for everything, but longer for one changed file. Names private to a .cpp must differ in a folder.
# CMake's own way to do this writes full paths, which checkouts in different folders cannot share in the cache.
function(compile_by_folder target)
  get_target_property(sources ${target} SOURCES)
  foreach(source IN LISTS sources)
    cmake_path(RELATIVE_PATH source BASE_DIRECTORY ${CMAKE_SOURCE_DIR})
    cmake_path(GET source PARENT_PATH folder)
    string(MAKE_C_IDENTIFIER ${folder} folder)
    list(APPEND folders ${folder})
    string(APPEND includes_${folder} "#include \"${source}\"\n")
  endforeach()
  list(REMOVE_DUPLICATES folders)
  set_property(TARGET ${target} PROPERTY SOURCES)
  foreach(folder IN LISTS folders)
    file(CONFIGURE OUTPUT folders/${folder}.cpp CONTENT "${includes_${folder}}" @ONLY)
    target_sources(${target} PRIVATE ${CMAKE_BINARY_DIR}/folders/${folder}.cpp)
  endforeach()
  if(CMAKE_CXX_COMPILER_ID STREQUAL GNU)
    target_compile_options(${target} PRIVATE -Wno-subobject-linkage) # takes an included .cpp for a header
  endif()
endfunction()

include(CheckLinkerFlag)
check_linker_flag(CXX -fuse-ld=mold HAS_MOLD)
if(HAS_MOLD)
  add_link_options(-fuse-ld=mold)
else()
  check_linker_flag(CXX -fuse-ld=lld HAS_LLD)
  if(HAS_LLD)
    add_link_options(-fuse-ld=lld)
  endif()
endif()
