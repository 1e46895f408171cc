/*
 * Fills the ClassInfo of a class during static initialization, through static objects that the
 * macros define. ClassRegistration records how to make an object, its own fields and its
 * overridden callbacks; OperationRegistration records the parameter kinds and a plain function
 * that casts the target and unpacks the arguments.
 */
#pragma once

#include "engine/base/ClassInfo.hpp"
#include "engine/scene/Behaviour.hpp"
#include "engine/scene/OperationArgument.hpp"

#include <new>
#include <type_traits>

// Macros for .cpp files. They register a class, so that content can use it by its name.
//   COMPONENT(Door, engine::Behaviour);      a component and its base class, whose fields come first
//   OPERATION(Door, open);                   a member function that controls can call by name
//   ASSET(RacesAsset, engine::ConfigAsset);  a configuration record that content can hold
namespace engine::detail {

// Finds out which callbacks T overrides. It derives from T to see protected ones, so a callback must not be private.
template <class T> struct CallbackProbe : T {
  template <class Member> struct OwnerOf;
  template <class Owner, class Function> struct OwnerOf<Function Owner::*> { using Type = Owner; };
  // The type of `&CallbackProbe::callback` names the class that declares the member, which is
  // Behaviour if nothing overrides it. An override in a class between Behaviour and T counts too.
  template <class Member> static constexpr bool overridden = !std::is_same_v<typename OwnerOf<Member>::Type, Behaviour>;

  static constexpr std::uint32_t bits() {
    std::uint32_t result = 0;
#define ENGINE_CALLBACK_BIT(callback, ...) \
  if (overridden<decltype(&CallbackProbe::callback)>) result |= 1u << static_cast<int>(Callback::callback);
    ENGINE_CALLBACKS(ENGINE_CALLBACK_BIT)
#undef ENGINE_CALLBACK_BIT
    return result;
  }
};

template <class T, class Base> struct ClassRegistration {
  explicit ClassRegistration(std::string_view name) {
    static_assert(std::is_base_of_v<Base, T> && !std::is_same_v<Base, T>);
    static_assert(
        !std::is_base_of_v<Component, T> || alignof(T) <= 16, "the memory of components is aligned to 16 bytes");
    ClassInfo& info = classInfoOf<T>;
    info.size = sizeof(T);
    info.alignment = alignof(T);
    info.type = &typeid(T);
    // `make` stays as it was for abstract classes and those without a default constructor. The
    // caller provides the memory.
    if constexpr (!std::is_abstract_v<T> && std::is_default_constructible_v<T>)
      info.make = [](void* memory) -> Object* { return ::new (memory) T(); };
    info.collectOwnFields = [](Object* sample, FieldCollector& collector) {
      if constexpr (FieldAccess::hasOwn<T>()) FieldAccess::collect(*static_cast<T*>(sample), collector);
    };
    if constexpr (std::is_base_of_v<Behaviour, T>) info.callbacks = CallbackProbe<T>::bits();
    // Static initialization has no fixed order across .cpp files, so Base may not be registered
    // yet. Only the address of its info is passed.
    registerClass(info, name, &classInfoOf<Base>);
  }
};

template <class T> struct OperationRegistration {
  // Owner can be a base of T, because `&Class::method` has the type of the class that declares the
  // method.
  template <class Owner, class... Parameters>
  OperationRegistration(
      std::string_view name, void (Owner::*)(Parameters...), void (*call)(Object&, const OperationArgument*)) {
    // The fold below goes from left to right, so the kinds have the order of the parameters.
    static_assert(sizeof...(Parameters) <= Operation::maxParameters);
    ((operation.parameters[operation.parameterCount++] = OperationArgument::kindOf<std::remove_cvref_t<Parameters>>()),
        ...);
    operation.call = call;
    registerOperation(classInfoOf<T>, operation, name);
  }
  Operation operation;
};

template <class Owner, class... Parameters, std::size_t... I>
void callOperation(
    Owner& owner, void (Owner::*method)(Parameters...), const OperationArgument* arguments, std::index_sequence<I...>) {
  (void)arguments;
  (owner.*method)(arguments[I].template as<std::remove_cvref_t<Parameters>>()...);
}
template <class Owner, class... Parameters>
void callOperation(Owner& owner, void (Owner::*method)(Parameters...), const OperationArgument* arguments) {
  callOperation(owner, method, arguments, std::index_sequence_for<Parameters...>());
}

}  // namespace engine::detail

#define ENGINE_JOIN_(a, b) a##b
// The extra step lets __COUNTER__ expand before ## joins it. Otherwise every object would get the
// same name, engineClass__COUNTER__.
#define ENGINE_JOIN(a, b) ENGINE_JOIN_(a, b)

#define COMPONENT(Class, Base) \
  static const ::engine::detail::ClassRegistration<Class, Base> ENGINE_JOIN(engineClass, __COUNTER__)(#Class)
#define ASSET(Class, Base) COMPONENT(Class, Base)
#define OPERATION(Class, method)                                                                            \
  static const ::engine::detail::OperationRegistration<Class> ENGINE_JOIN(engineOperation, __COUNTER__)(    \
      #method, &Class::method, [](::engine::Object& target, const ::engine::OperationArgument* arguments) { \
        ::engine::detail::callOperation(static_cast<Class&>(target), &Class::method, arguments);            \
      })
