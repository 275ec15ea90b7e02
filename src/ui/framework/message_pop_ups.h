#pragma once

#include <functional>
#include <string>

#include "client/context/navigation.h"

namespace Engine {
class Sprite;
}

namespace Vornholt::UI {

/// A message with one or two answers. A button without text is not shown. No button closes the pop-up by itself: its
/// callback does, and `ClosePopUp` is the callback that does nothing else.
class GenericMessagePopUpViewModel : public IPopUpViewModel {
public:
    using Callback = std::function<void(GenericMessagePopUpViewModel&)>;
    static void ClosePopUp(GenericMessagePopUpViewModel& popUp) { popUp.Close(); }

    /// Two answers.
    GenericMessagePopUpViewModel(std::string title, std::string content, std::string okText, Callback onOk,
                                 std::string cancelText, Callback onCancel);
    /// One answer.
    GenericMessagePopUpViewModel(std::string title, std::string content, std::string neutralText, Callback onNeutral,
                                 bool isError);

    std::string TitleString, ContentString;
    std::string OkString, NeutralString, CancelString;
    Callback OnOk, OnNeutral, OnCancel;
    bool IsError = false;
    Ref<Engine::Sprite> Picture;  // what the message is about; it may have none
    bool HasBackground = false;   // for a match, which has no shell behind it

    UI::PopUpId PopUpId() const override {
        return HasBackground ? UI::PopUpId::GenericMessageWithBackground : UI::PopUpId::GenericMessage;
    }
    bool HasOk() const { return !OkString.empty(); }
    bool HasNeutral() const { return !NeutralString.empty(); }
    bool HasCancel() const { return !CancelString.empty(); }
    Command OkCommand() { return Answer(OkString, OnOk); }
    Command NeutralCommand() { return Answer(NeutralString, OnNeutral); }
    Command CancelCommand() { return Answer(CancelString, OnCancel); }

    static void Fields(auto&& f) {
        using Self = GenericMessagePopUpViewModel;
        f(Extends<Self, IPopUpViewModel>);
        f(Member<&Self::TitleString>);
        f(Member<&Self::ContentString>);
        f(Member<&Self::OkString>);
        f(Member<&Self::NeutralString>);
        f(Member<&Self::CancelString>);
        f(Member<&Self::IsError>);
        f(Member<&Self::Picture>);
        f(Member<&Self::HasOk>);
        f(Member<&Self::HasNeutral>);
        f(Member<&Self::HasCancel>);
        f(Member<&Self::OkCommand>);
        f(Member<&Self::NeutralCommand>);
        f(Member<&Self::CancelCommand>);
    }

private:
    /// Takes two members of this object.
    Command Answer(const std::string& text, const Callback& callback);
};

template <bool isError>
struct OneAnswerPopUpViewModel final : GenericMessagePopUpViewModel {
    OneAnswerPopUpViewModel(std::string title, std::string content, std::string answer, Callback callback = ClosePopUp)
        : GenericMessagePopUpViewModel(std::move(title), std::move(content), std::move(answer), std::move(callback),
                                       isError) {}

    static void Fields(auto&& f) { f(Extends<OneAnswerPopUpViewModel, GenericMessagePopUpViewModel>); }
};
using ErrorMessagePopUpViewModel = OneAnswerPopUpViewModel<true>;
using RegularMessagePopUpViewModel = OneAnswerPopUpViewModel<false>;

/// Has no button: the code that waits closes it, as a `PendingRequest` does.
struct PleaseWaitPopUpViewModel : PopUp<PopUpId::PleaseWait> {
    explicit PleaseWaitPopUpViewModel(std::string title = {}) : TitleString(std::move(title)) {}

    std::string TitleString;

    static void Fields(auto&& f) {
        f(Extends<PleaseWaitPopUpViewModel, IPopUpViewModel>);
        f(Member<&PleaseWaitPopUpViewModel::TitleString>);
    }
};

/// The name that start-up asks for; the start-up step drives it.
struct EnterNamePopupViewModel final : GenericViewModel {
    std::string NewUserName, ChangeUserNameErrorMessage;
    Command EnterUserNameCommand;

    static void Fields(auto&& f) {
        f(Extends<EnterNamePopupViewModel, GenericViewModel>);
        f(Member<&EnterNamePopupViewModel::NewUserName>);
        f(Member<&EnterNamePopupViewModel::ChangeUserNameErrorMessage>);
        f(Member<&EnterNamePopupViewModel::EnterUserNameCommand>);
    }
};

/// Opens the game's page in the device's store.
struct RedirectToAppDownloadCommand final : ICommand {
    void Execute() override;
};

}  // namespace Vornholt::UI
