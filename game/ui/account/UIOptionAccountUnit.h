/// The account tab of the options: identity, linked sign-ins and their rewards, web pages, log-out, deletion and quitting.
/// Unlike the other tabs it acts at once, and waits for no OK.
#pragma once

#include "game/ui/lobby/options/OptionPage.h"
#include "game/ui/slots/UIUserIconListSlot.h"
#include "schema/AppEnums.h"
#include "schema/ItemEnums.h"

class Label;
struct Reply;

/// The button that links or unlinks one provider.
class UIAccountLinkUnit : public FUnit
{
	FIELDS(UIAccountLinkUnit, kType, kAccountLabel, kLinkSpr)
	OPERATIONS(UIAccountLinkUnit, Process_LinkAccount)

public:
	void Renewal();

private:
	void Process_LinkAccount();
	void Link();
	void OnAck_Link(const Reply& reply);
	void Unlink();

	eAccountType kType = eAccountType::GOOGLE;
	Label* kAccountLabel = nullptr;
	Sprite* kLinkSpr = nullptr;
};

class UIOptionAccountUnit : public OptionPage
{
	FIELDS(UIOptionAccountUnit, kUserIconSlot, kNickNameLabel, kUIDLabel, kCopyBtn, kVersionLabel, kAccountBtnList,
		kAccountCodeRwdBtn, kAccountLinkRwdBtn, kCouponRoot)
	OPERATIONS(UIOptionAccountUnit, OnClick_GetContinueReward, OnClick_AccountLinkReward, OnClick_CodeBtn, OnClick_CopyBtn,
		OnClick_NoticeBtn, OnClick_CSBtn, OnClick_TermsOfUseBtn, OnClick_CouponBtn, OnClick_LogoutBtn, OnClick_DeleteAccountBtn,
		OnClick_GameExit)

public:
	void Renewal() override;

private:
	void OnClick_GetContinueReward() { TakeReward(eAccountRwdFlag::AccountCodeEnable); }
	void OnClick_AccountLinkReward() { TakeReward(eAccountRwdFlag::AccountLinkEnable); }
	void TakeReward(eAccountRwdFlag reward);
	void OnClick_CodeBtn();
	void OnClick_CopyBtn();
	void OnClick_NoticeBtn();
	void OnClick_CSBtn();
	void OnClick_TermsOfUseBtn();
	void OnClick_CouponBtn();
	void OnClick_LogoutBtn();
	void OnClick_DeleteAccountBtn();
	void OnClick_GameExit();

	UIUserIconListSlot* kUserIconSlot = nullptr;
	Label* kNickNameLabel = nullptr;
	Label* kUIDLabel = nullptr;
	Object* kCopyBtn = nullptr;
	Label* kVersionLabel = nullptr;
	std::vector<UIAccountLinkUnit*> kAccountBtnList;
	Object* kAccountCodeRwdBtn = nullptr;
	Object* kAccountLinkRwdBtn = nullptr;
	Object* kCouponRoot = nullptr;
};
