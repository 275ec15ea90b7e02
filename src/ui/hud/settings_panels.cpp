// Pieces for a settings page that is put together in a scene, without a view model.
#include <algorithm>

#include "client/context/cached_prefs.h"
#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/core/text.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
#include "nls/localization_manager.h"
#include "ui/framework/abstract_list_item.h"
#include "ui/framework/abstract_screen.h"
#include "ui/framework/interface_resources.h"
#include "ui/widgets/list_view.h"
#include "ui/widgets/tab_controller.h"

namespace Vornholt::UI {

class SettingsScreen final : public AbstractScreen {
public:
    Ref<AbstractTabController> TabController;

    bool HideCurrencyBox() const override { return true; }
    void Opened() override { TabController->SwitchTab(TabController->StartTab); }

    static void Fields(auto&& f) { f(Member<&SettingsScreen::TabController>); }
};

/// Three switches of the display, and the volumes.
class GamePanel final : public Component {
public:
    Ref<Engine::Toggle> ShowUnitAccountNamesCheckBox, ShowCombatMessagesCheckBox, ShowFrameCounterCheckBox;
    Ref<Engine::Slider> MasterVolumeSlider, MusicVolumeSlider, SfxVolumeSlider, UIVolumeSlider;

    void OnEnable() override {
        using Sound = CachedPrefs::Sound;
        changes_.clear();
        changes_.push_back(MasterVolumeSlider->Changed.Subscribe([](float volume) { Sound::Mute.Set(volume <= 0); }));
        Connect(*ShowUnitAccountNamesCheckBox, CachedPrefs::Game::ShowUnitAccountNames);
        Connect(*ShowCombatMessagesCheckBox, CachedPrefs::Game::ShowCombatMessages);
        Connect(*ShowFrameCounterCheckBox, CachedPrefs::Game::ShowDebugOutput);
        Connect(*MasterVolumeSlider, Sound::MasterVolume);
        Connect(*MusicVolumeSlider, Sound::MusicVolume);
        Connect(*SfxVolumeSlider, Sound::SfxVolume);
        Connect(*UIVolumeSlider, Sound::UIVolume);
    }

    static void Fields(auto&& f) {
        f(Member<&GamePanel::ShowUnitAccountNamesCheckBox>);
        f(Member<&GamePanel::ShowCombatMessagesCheckBox>);
        f(Member<&GamePanel::ShowFrameCounterCheckBox>);
        f(Member<&GamePanel::MasterVolumeSlider>);
        f(Member<&GamePanel::MusicVolumeSlider>);
        f(Member<&GamePanel::SfxVolumeSlider>);
        f(Member<&GamePanel::UIVolumeSlider>);
    }

private:
    void Connect(auto& widget, auto setting) {
        widget.SetSilently(setting());
        changes_.push_back(widget.Changed.Subscribe([setting](auto value) {
            setting.Set(value);
            CachedPrefs::Save();
        }));
    }

    std::vector<Engine::Subscription> changes_;
};

/// Shows a `const NLS::LanguageInfo*`, and chooses that language when it is selected.
class LanguageSelectionListItem final : public AbstractListItem {
public:
    Ref<Engine::Text> LanguageText;

    void PopulateUI(const std::any& data) override {
        const auto* language = std::any_cast<const NLS::LanguageInfo*>(&data);
        language_ = language ? *language : nullptr;
        if (language_) LanguageText->SetContent(language_->LanguageDisplayString);
    }

    void SetSelected(bool selected) override {
        const auto& colors = UserInterfaceResources::Instance()->Interface;
        LanguageText->SetColor(selected ? colors.Active : colors.Pushed);
        if (!language_) return;
        LanguageText->SetContent(Engine::Format(selected ? "<b>{0}</b>" : "{0}", language_->LanguageDisplayString));
        if (selected) CachedPrefs::Language::SelectedLanguageCode.Set(language_->LanguageCode);
    }

    static void Fields(auto&& f) { f(Member<&LanguageSelectionListItem::LanguageText>); }

private:
    const NLS::LanguageInfo* language_ = nullptr;
};

class LanguagePanel final : public Component {
public:
    Ref<ListView> ContainedList;

    void OnStart() override {
        languages_ = NLS::NLSDefinitions::GetAvailableLanguages();
        std::vector<ListObject> rows;
        for (const NLS::LanguageInfo& language : languages_) rows.emplace_back(&language);
        ContainedList->SetObjects(std::move(rows));
        OnEnable();
    }

    void OnEnable() override {
        if (languages_.empty()) return;
        const auto chosen = std::ranges::find(languages_, CachedPrefs::Language::SelectedLanguageCode(),
                                              &NLS::LanguageInfo::LanguageCode);
        ContainedList->SetSelectedItem(chosen == languages_.end() ? ListObject() : ListObject(&*chosen));
    }

    static void Fields(auto&& f) { f(Member<&LanguagePanel::ContainedList>); }

private:
    std::vector<NLS::LanguageInfo> languages_;
};

namespace {
static_assert(Engine::Registered<SettingsScreen, GamePanel, LanguageSelectionListItem, LanguagePanel>);
}  // namespace

}  // namespace Vornholt::UI
