/*
 * Builds message pop-ups and turns each answer's text and callback into a command; the constructor
 * used decides which buttons have text.
 */
#include "ui/framework/message_pop_ups.h"

#include "engine/core/field_table.h"
#include "engine/services/phone.h"
#include "ui/framework/interface_resources.h"

namespace Vornholt::UI {

namespace {
static_assert(Engine::Registered<GenericMessagePopUpViewModel, PleaseWaitPopUpViewModel, EnterNamePopupViewModel>);
// Both names are aliases of one template, so each is registered under an explicit string.
const Engine::Register<ErrorMessagePopUpViewModel> error("ErrorMessagePopUpViewModel");
const Engine::Register<RegularMessagePopUpViewModel> regular("RegularMessagePopUpViewModel");
}  // namespace

GenericMessagePopUpViewModel::GenericMessagePopUpViewModel(std::string title, std::string content, std::string okText,
                                                           Callback onOk, std::string cancelText, Callback onCancel)
    : TitleString(std::move(title)),
      ContentString(std::move(content)),
      OkString(std::move(okText)),
      CancelString(std::move(cancelText)),
      OnOk(std::move(onOk)),
      OnCancel(std::move(onCancel)) {}

// Leaves `OkString` and `CancelString` empty, so `HasOk` and `HasCancel` are false.
GenericMessagePopUpViewModel::GenericMessagePopUpViewModel(std::string title, std::string content,
                                                           std::string neutralText, Callback onNeutral, bool isError)
    : TitleString(std::move(title)),
      ContentString(std::move(content)),
      NeutralString(std::move(neutralText)),
      OnNeutral(std::move(onNeutral)),
      IsError(isError) {}

Command GenericMessagePopUpViewModel::Answer(const std::string& text, const Callback& callback) {
    // Both lambdas refer to the members themselves: later changes to text or callback count, and
    // the command is usable only while the pop-up lives.
    return MakeCommand(
        [this, &callback] {
            // Without a callback the button does nothing and the pop-up stays open.
            if (callback) callback(*this);
        },
        [&text] { return !text.empty(); });
}

void RedirectToAppDownloadCommand::Execute() {
    Engine::PhoneServices::Current().OpenStorePage(MetaGameInterfaceResources::Instance()->StoreApplicationId);
}

}  // namespace Vornholt::UI
