/*
 * Shows the game's news: a screen with the list of entries and a shortened text of the selected
 * one, and a second screen for one entry in full. When the list screen is activated it stores the
 * time of reading, removes the unread notice and builds its entries from the news in the context.
 * Selection lives in the list screen, which marks the entries and notifies them. Both screens
 * share the same entry objects, so the detail screen needs no lookup.
 */
#include "client/context/cached_prefs.h"
#include "client/context/client_context.h"
#include "client/context/news.h"
#include "net/common/util.h"
#include "nls/nls_adapter.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {

namespace {

/// The first words, as long as they have at most 240 letters together.
std::string ShortFormOf(const std::string& text) {
    // Spaces are not counted, nor are the continuation bytes of UTF-8 (10xxxxxx), so an accented
    // letter of two bytes counts once. If 238 letters are followed by a word of five, its third
    // letter is number 241 and the cut falls at the space before that word.
    constexpr size_t mostLetters = 240;
    size_t letters = 0, wordsEnd = 0;
    for (size_t i = 0; i < text.size(); ++i) {
        const bool continuesLetter = (text[i] & 0xc0) == 0x80;
        if (text[i] == ' ') {
            wordsEnd = i;
        } else if (!continuesLetter && ++letters > mostLetters) {
            // wordsEnd is the offset of a space, so no multi-byte letter is split. A first word of
            // more than 240 letters leaves it at 0, and only the dots remain.
            return text.substr(0, wordsEnd) + "...";
        }
    }
    // A short text comes back unchanged, which is how ShowReadMore knows that nothing was cut.
    return text;
}

}  // namespace

struct NewsEntryViewModel final : GenericViewModel {
    explicit NewsEntryViewModel(const Game::Client::NewsEntry& entry)
        : HeadLine(entry.headline),
          Text(entry.text),
          Short(ShortFormOf(entry.text)),
          Icon(MetaGameInterfaceResources::Instance()->GetNewsIcon(entry.icon)),
          Date(Engine::DateTime::UnixEpoch.AddSeconds(double(entry.timestamp))) {}

    std::string HeadLine, Text, Short;
    Ref<Sprite> Icon;
    Engine::DateTime Date;
    bool IsSelected = false;
    // Set by the list screen after construction, since only that screen can change the selection.
    Command ClickCommand;

    bool ShowReadMore() const { return Short != Text; }
    std::string DateString() const { return Engine::FormatLocal(NLS::Localize("ui.news.date"), Date.ToLocal()); }
    // Shared(this) hands over the entry itself, so it stays alive for the detail screen even after
    // the list is rebuilt.
    Command ReadMoreCommand() { return OpenScreen(ScreenId::NewsDetail, Shared(this)); }

    static void Fields(auto&& f) {
        using Self = NewsEntryViewModel;
        f(Extends<Self, GenericViewModel>);
        f(Member<&Self::HeadLine>);
        f(Member<&Self::Text>);
        f(Member<&Self::Short>);
        f(Member<&Self::Icon>);
        f(Member<&Self::IsSelected>);
        f(Member<&Self::ClickCommand>);
        f(Member<&Self::ShowReadMore>);
        f(Member<&Self::DateString>);
        f(Member<&Self::ReadMoreCommand>);
    }
};

/// The headlines, and the beginning of one entry. To open it is to have read the news.
class NewsScreenViewModel final : public Screen<ScreenId::NewsScreen> {
public:
    std::string Title() const override { return Strings::NewsScreenTitleLabel(); }
    bool ShowChatButton() const override { return false; }

    std::vector<std::shared_ptr<NewsEntryViewModel>> NewsEntries;
    // One of NewsEntries, or null when there are none.
    std::shared_ptr<NewsEntryViewModel> SelectedNewsEntry;
    bool NewsAvailable() const { return !NewsEntries.empty(); }
    bool ShowReadMore() const { return SelectedNewsEntry && SelectedNewsEntry->ShowReadMore(); }

    static void Fields(auto&& f) {
        f(Extends<NewsScreenViewModel, IScreenViewModel>);
        f(Member<&NewsScreenViewModel::NewsEntries>);
        f(Member<&NewsScreenViewModel::SelectedNewsEntry>);
        f(Member<&NewsScreenViewModel::NewsAvailable>);
        f(Member<&NewsScreenViewModel::ShowReadMore>);
    }

private:
    void OnActivate() override {
        const int64_t now = Common::Util::DateTimeToUnixTimestamp(Engine::Clock::UtcNow());
        CachedPrefs::Lobby::LastReadNewsTimeStamp.Set(std::to_string(now));
        CachedPrefs::Save();
        Context().NotificationManager.RemoveNotification("News/Unread/");
        if (Context().GameNews) UpdateNews(*Context().GameNews);
    }

    void UpdateNews(const Game::Client::News& news) {
        NewsEntries.clear();
        for (const Game::Client::NewsEntry& entry : news.entries) {
            const size_t index = NewsEntries.size();
            NewsEntries.push_back(std::make_shared<NewsEntryViewModel>(entry));
            // The command captures the index and not the entry's shared pointer, since an entry
            // that owned itself through its own command would never be freed.
            NewsEntries.back()->ClickCommand =
                MakeCommand([this, index] { Select(index); },
                            [this, index] { return index < NewsEntries.size() && !NewsEntries[index]->IsSelected; });
        }
        // With no entries, index 0 is already out of range and the selection becomes null.
        Select(0);
    }

    void Select(size_t index) {
        SelectedNewsEntry = index < NewsEntries.size() ? NewsEntries[index] : nullptr;
        for (const auto& entry : NewsEntries) {
            entry->IsSelected = entry == SelectedNewsEntry;
            // The mark also decides whether ClickCommand can be executed, so every entry is
            // notified, not just the chosen one.
            entry->NotifyViewModelChanged();
        }
        NotifyViewModelChanged();
    }
};

struct NewsDetailsViewModel final : Screen<ScreenId::NewsDetail> {
    // The entry must not be null, as Title reads its headline unchecked.
    explicit NewsDetailsViewModel(std::shared_ptr<NewsEntryViewModel> news) : News(std::move(news)) {}

    std::string Title() const override { return Engine::ToUpperLocal(News->HeadLine); }
    bool ShowCurrencyPanel() const override { return false; }
    bool ShowChatButton() const override { return false; }

    std::shared_ptr<NewsEntryViewModel> News;

    static void Fields(auto&& f) {
        f(Extends<NewsDetailsViewModel, IScreenViewModel>);
        f(Member<&NewsDetailsViewModel::News>);
    }
};

namespace {
static_assert(Engine::Registered<NewsEntryViewModel>);
static_assert(ScreenEntry<NewsScreenViewModel>);
// The argument type has to match what ReadMoreCommand passes to OpenScreen.
static_assert(ScreenEntry<NewsDetailsViewModel, std::shared_ptr<NewsEntryViewModel>>);
}  // namespace

}  // namespace Vornholt::UI
