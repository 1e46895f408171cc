#include "game/ui/menus/UiCanvas_Popup.hpp"

#include "engine/base/Registration.hpp"
#include "engine/time/Routine.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/config/Settings.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/resources/AsyncLoad.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/ui/events/EventHandlerBase.hpp"

COMPONENT(PopupAddon, engine::Behaviour);
COMPONENT(UiCanvas_Popup, GUIPanel);
OPERATION(UiCanvas_Popup, PopupOkClicked);
OPERATION(UiCanvas_Popup, ClosePopupClicked);

// --- the content

void PopupAddon::Setup(const std::string& header,
    const std::string& upperText,
    const std::string& bottomText,
    const std::vector<engine::Asset<engine::Sprite>>& images) {
  if (HeaderText) HeaderText->setText(header);
  if (UpperText) UpperText->setText(upperText);
  if (BottomText) BottomText->setText(bottomText);
  if (PopupImage && !images.empty()) PopupImage->setSprite(images.front());
  object().setActive(true);
}

// The order of the arguments is that of GUIPanels::ShowGUIPopupAsync.
void UiCanvas_Popup::init(const PanelArgs& args, const LinkedLoads& linkedLoads) {
  PopupTypeSet = panelArg<PopupType>(args, 0);
  if (PopupTypeSet != PopupType::None) LoadAddonHandle = startRoutine(loadAddon(args, linkedLoads));
}

engine::Routine UiCanvas_Popup::loadAddon(PanelArgs args, LinkedLoads linkedLoads) {
  const AsyncLoadPtr load = ResLoadBase::LoadBundleAssetAsync<engine::Transform>(
      "Templates/Menu/PopupAddons/" + engine::nameOf(PopupTypeSet), ResLoadBase::TemplateExtension);
  co_await loaded(load);
  const engine::Ref<engine::Transform> content = load->transform();
  if (!content) {
    ClosePopupClicked();
    co_return;
  }
  std::vector<engine::Asset<engine::Sprite>> images;
  for (const AsyncLoadPtr& image : linkedLoads) images.push_back(image->get<engine::Sprite>());
  if (const auto addon = engine::instantiate(&content->object(), AddonHolder)->getComponent<PopupAddon>())
    addon->Setup(
        panelArg<std::string>(args, 2), panelArg<std::string>(args, 3), panelArg<std::string>(args, 4), images);
}

void UiCanvas_Popup::show() {
  using enum AudioEffectClips;
  AudioSystem::instance->playEffectClip(PopupTypeSet == PopupType::ClaimReward           ? SFX_Reward_Shown
                                        : PopupTypeSet == PopupType::ClaimRewardLocation ? SFX_Site_Unlocked
                                                                                         : SFX_Popup_Open,
      false);
}

void UiCanvas_Popup::closing() {
  LoadAddonHandle.kill();
  if (PopupTypeSet == PopupType::ClaimReward)
    AudioSystem::instance->playEffectClip(AudioEffectClips::SFX_Reward_Collected, false);
}

// --- the buttons

bool UiCanvas_Popup::mustUpdate() {
  return ResLoad::instance->GeneralConfigs->CheckFlag(GeneralConfigsAsset::BOOLEANFLAGS::ForcedUpdate);
}

void UiCanvas_Popup::PopupOkClicked(bool close) {
  okHandled = true;
  if (PopupTypeSet == PopupType::UpdateAvailable) {
    Main::OpenURL(Settings::instance->generalAssetsSettings->androidStoreUrl, true);
    if (mustUpdate()) return;
  }
  if (close) Close();
  if (PopupTypeSet == PopupType::MultiplayerIntro)
    EventHandlerBase::_instance->DefaultBehaviour(Quennet::Input::ID::Button_Menu_Multiplayer);
}

void UiCanvas_Popup::ClosePopupClicked() {
  if (PopupTypeSet == PopupType::UpdateAvailable && mustUpdate()) return;
  if (PopupTypeSet == PopupType::ClaimReward && !okHandled) PopupOkClicked(false);
  if (Main::instance->gameState() == GAMESTATE::Game)
    Main::instance->loadMenu("", GAMESTATE::MainMenu);
  else
    Close();
}
