/// The in-game browser: news, help, terms and the coupon page. The back key walks back through its history, then closes it.
#pragma once

#include "engine/widget/WebPage.h"
#include "game/screens/FComponent.h"

class UIWebViewPopup : public FComponent
{
	FIELDS(UIWebViewPopup, kPage, kWaitObj, kErrorObj)
	OPERATIONS(UIWebViewPopup, OnClick_BackBtn, OnClick_RetryBtn)

public:
	/// An address without a scheme, such as "Web/help/en", names a page that comes with the game.
	void SetData(const std::string& url, std::string_view titleKey = "Web_Title");
	/// Where such a page lies.
	static std::string FullAddress(const std::string& url);

	void InitComponent() override;
	bool IsBackButton() override { return !kPage->CanGoBack(); }

protected:
	void OnAwake() override;
	void OnDeactivated() override { kPage->Clear(); }
	void OnLateFrame() override;

private:
	void OnClick_BackBtn();
	void OnClick_RetryBtn() { InitComponent(); }
	void OnPageFinished(bool isLoaded);

	WebPage* kPage = nullptr;
	Object* kWaitObj = nullptr;
	Object* kErrorObj = nullptr;
	std::string _url;
};
