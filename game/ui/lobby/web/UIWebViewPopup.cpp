#include "game/ui/lobby/web/UIWebViewPopup.h"

#include "engine/asset/Assets.h"
#include "engine/device/Input.h"
#include "game/core/Host.h"
#include "game/screens/Screen.h"
#include "game/ui/common/Messages.h"

std::string UIWebViewPopup::FullAddress(const std::string& url)
{
	if (url.find("://") != std::string::npos)
		return url;
	// A file takes no query, so the user's id after the language is cut off.
	const Assets& assets = World::Current().Get<Assets>();
	std::filesystem::path file = assets.Folders().packaged / url.substr(0, url.find_first_of("?&"));
	return Http::AddressOf(file.replace_extension(".html"));
}

void UIWebViewPopup::SetData(const std::string& url, std::string_view titleKey)
{
	_url = url;
	kTitleLabel->SetKey(titleKey);
}

void UIWebViewPopup::OnAwake()
{
	kPage->onFinished.Add(*this, [this](bool isLoaded) { OnPageFinished(isLoaded); });
	kPage->onOtherLink = [this](const std::string& address) { GetWorld().Get<Host>().OpenAddress(address); };
}

void UIWebViewPopup::InitComponent()
{
	kPage->Clear();
	kWaitObj->SetActive(true);
	kErrorObj->SetActive(false);
	kPage->Load(FullAddress(_url));
}

void UIWebViewPopup::OnPageFinished(bool isLoaded)
{
	kWaitObj->SetActive(false);
	kPage->SetTouchable(!kPage->Address().empty());
	if (isLoaded)
		return;
	if (kPage->Address().empty())
		kErrorObj->SetActive(true);
	else
		ShowToast(Text("Web_Error"));
}

/// Late, so that the manager has asked IsBackButton before the history shrinks: one press must not also close the popup.
void UIWebViewPopup::OnLateFrame()
{
	if (GetWorld().Get<Input>().WentDown(eKey::Back) && Manager().GetLastActiveUI() == this && kPage->CanGoBack())
		kPage->GoBack();
}

void UIWebViewPopup::OnClick_BackBtn()
{
	if (kPage->CanGoBack())
		kPage->GoBack();
	else
		CloseUI();
}
