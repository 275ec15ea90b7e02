/*
 * Runs a message box that shows one request at a time and queues the others. Opening fills in
 * texts and buttons, then asks the HUD to show the box; the Background's active flag tells the
 * other methods whether it is in use. A click runs the request's callback, which has to close the
 * box, and a later frame step opens the oldest waiting request. The same step fits the frame to
 * its text.
 */
#include "ui/widgets/generic_pop_up.h"

#include "engine/core/field_table.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "game/core/scene/in_lobby.h"
#include "nls/nls_text.h"
#include "nls/static_string_resource.h"
#include "ui/framework/view.h"
#include "ui/widgets/i_hud.h"
#include "ui/widgets/scene_singleton.h"

namespace Vornholt::UI {

namespace {

static_assert(Engine::Registered<GenericPopUp, SimplePopUp>);

constexpr float narrowWidth = 420, wideWidth = 700, minHeight = 160, maxHeight = 600;

/// Each kind of button has a static string that ends in its name.
template <class Kind>
void ShowButton(Engine::Button& button, NLS::NLSText& caption, Kind kind, const std::string& idPrefix) {
    // For None the caption keeps its old text, unseen. OK on the positive button gives
    // "GenericPopUpPositiveButtonOK.Static", so renaming an enumerator changes the id.
    button.Object()->SetActive(kind != Kind::None);
    if (kind != Kind::None) caption.SetResourceId(idPrefix + std::string(Engine::NameOf(kind)) + ".Static");
}

void CloseCurrent(bool) { GenericPopUp::Current().Close(); }

}  // namespace

GenericPopUp* GenericPopUp::Find() { return FindSceneSingleton<GenericPopUp>("GenericPopUp"); }

GenericPopUp& GenericPopUp::Current() { return RequireSceneSingleton(Find(), "No GenericPopUp found"); }

void GenericPopUp::OpenText(std::string heading, std::string content, PositiveButton positiveButton,
                            NegativeButton negativeButton, Callback callback, bool wide, float backgroundOpaqueness) {
    Request request{std::move(heading),  std::move(content), positiveButton, negativeButton, std::move(callback), wide,
                    backgroundOpaqueness};
    // The queue counts too: between a close and the next frame step the box is hidden, and a new
    // request must not overtake the waiting ones.
    if (Background->ActiveSelf() || !waiting_.empty()) {
        waiting_.push_back(std::move(request));
    } else {
        Open(request);
    }
}

void GenericPopUp::Open(const Request& request) {
    wide_ = request.Wide;
    if (ContentShadow) ContentShadow->SetEnabled(!wide_);
    if (BackgroundImage) BackgroundImage->SetColor({0, 0, 0, request.BackgroundOpaqueness});
    Heading->OverrideText(request.Heading);
    Content->OverrideText(request.Content);
    ShowButton(*PositiveButtonObject, *PositiveButtonText, request.Positive, "GenericPopUpPositiveButton");
    ShowButton(*NegativeButtonObject, *NegativeButtonText, request.Negative, "GenericPopUpNegativeButton");
    // With no button there can be no answer, so such a box stays open until some code calls Close.
    SpinningAnimation->SetActive(request.Positive == PositiveButton::None && request.Negative == NegativeButton::None);
    // bind_front copies the callback, so the handlers outlive the request, which may be a local of
    // the caller.
    positiveClick_ = PositiveButtonObject->Click.Subscribe(std::bind_front(request.Answer, true));
    negativeClick_ = NegativeButtonObject->Click.Subscribe(std::bind_front(request.Answer, false));
    if (!Game::Core::IsInLobby()) IHud::Current().OpenPopUp(*Object());
    StartRoutine(ScrollToTop());
}

Engine::Routine GenericPopUp::ScrollToTop() {
    // The new text has to be laid out before the scroll position is set.
    co_await Engine::EndOfFrame();
    ScrollRect->SetPositionAlong(Engine::Axis::Vertical, 1);
}

void GenericPopUp::ShowModalSuccess(std::string message) {
    OpenText(StaticStringResource::SuccessHeader(), std::move(message), PositiveButton::OK, NegativeButton::None,
             CloseCurrent);
}

void GenericPopUp::ShowModalFailure(std::string message) {
    OpenText(StaticStringResource::FailureHeader(), std::move(message), PositiveButton::OK, NegativeButton::None,
             CloseCurrent);
}

// Both answers close the box, and Yes then runs the action. The action must not be empty, since
// calling an empty std::function throws.
void GenericPopUp::ShowModalYesNo(std::string heading, std::string message, std::function<void()> successAction) {
    OpenText(std::move(heading), std::move(message), PositiveButton::Yes, NegativeButton::No,
             [action = std::move(successAction)](bool yes) {
                 Current().Close();
                 if (yes) action();
             });
}

void GenericPopUp::Close() {
    if (Background->ActiveSelf() && !Game::Core::IsInLobby()) IHud::Current().ClosePopUp(*Object());
}

void GenericPopUp::Show() { Background->SetActive(true); }

void GenericPopUp::Hide() { Background->SetActive(false); }

void GenericPopUp::OnFrame() {
    // The request leaves the queue before it is opened, and at most one is taken per frame.
    if (!Background->ActiveSelf() && !waiting_.empty()) {
        const Request next = std::move(waiting_.front());
        waiting_.pop_front();
        Open(next);
    }
    if (!Background->ActiveSelf()) return;
    // minHeight doubles as the room around the text. A text of 300 gives a frame of 460; one of
    // 500 would need 660, so the frame stops at 600 and scrolling is switched on.
    const float wantedHeight = Text->Size().Y + minHeight;
    PopUp->SetSizeDelta({wide_ ? wideWidth : narrowWidth, std::min(wantedHeight, maxHeight)});
    ScrollRect->Vertical = wantedHeight > maxHeight;
}

// The views below are started on every showing, after their background has become active.
void SimplePopUp::Show() {
    Background->SetActive(true);
    View::StartAllBelow(*Background);
}

void SimplePopUp::Hide() { Background->SetActive(false); }

}  // namespace Vornholt::UI
