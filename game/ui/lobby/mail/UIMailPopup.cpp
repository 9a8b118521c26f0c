/*
 * Shows the unexpired mails and takes their rewards, singly or all at once. Renewal copies the
 * mails from GameInfo into `_mailDataList`, which the rows and the taking both read. Either way of
 * taking runs in `_taking`: it sends the request, waits for MailCheck to fetch the mails again,
 * redraws, and ends in ShowRewards. That order matters, since a redraw before MailCheck would
 * still list what was just taken.
 */
#include "game/ui/lobby/mail/UIMailPopup.h"

#include "game/requests/LobbyChecks.h"
#include "game/requests/MailRequests.h"
#include "game/rules/Goods.h"
#include "game/rules/Names.h"
#include "game/rules/Store.h"
#include "game/rules/TakeAll.h"
#include "game/rules/TimeTexts.h"
#include "game/screens/Screen.h"
#include "game/state/MailData.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/rewards/UIRewardGetPopup.h"
#include "game/ui/common/rewards/UIRewardSelectPopup.h"
#include "game/ui/shop/Shopping.h"

#include <set>

static std::string AmountText(const GameInfo& info, const MailData& mail)
{
	// For these two kinds the value is shown as hours; the others show a count, and "x1" where the
	// count text is empty.
	const eREWARDTYPE type = mail.ProductType;
	if (type == eREWARDTYPE::MONTHLY || type == eREWARDTYPE::ACCOUNTOPTION)
		return Format("{0}{1}", mail.ProductValue, Text("Hour"));
	const std::string count = GetRewardCntStrByType(info, type, static_cast<int>(mail.ProductIndex), mail.ProductValue);
	return "x" + (count.empty() ? "1" : count);
}

/// A server may be newer than the texts, and send kinds and numbers that these do not know.
static std::string DescKey(const GameInfo& info, const MailData& mail)
{
	// A StringNumber mail with the value 7 looks for "Mail_Reward_Msg_SN_7"; other kinds use the
	// name of their enum value.
	const std::string key = mail.MailType == eMailType::StringNumber ? Format("Mail_Reward_Msg_SN_{0}", mail.MailTypeValue)
																	 : Format("Mail_Reward_Msg_{0}", EnumName(mail.MailType));
	return info.Texts.GetText_Label(key).empty() ? "Mail_Reward_Msg_Default" : key;
}

void UIMailListSlot::UpdateSlot(int index, const MailData& mail, std::function<void()> onTake)
{
	const GameInfo& info = GameInfo::Instance();
	_onTake = std::move(onTake);
	// The icon's number is the kind's enum value in two digits, so 3 gives "ico_MailBox_03". Kinds
	// without a name, and StringNumber, share icon 00.
	const bool hasIcon = mail.MailType != eMailType::StringNumber && !EnumName(mail.MailType).empty();
	kMailTypeSpr->SetSprite(Format("ico_MailBox_{0:00}", hasIcon ? static_cast<int>(mail.MailType) : 0));
	kDescLabel->SetText(Text(DescKey(info, mail), mail.MailTypeValue));
	kRewardItemSlot->UpdateSlot(
		index, mail.ProductType, static_cast<int>(mail.ProductIndex), static_cast<int>(mail.ProductValue));
	// The amount stands in kValueLabel instead, which can also show hours.
	kRewardItemSlot->SetCounter(false);
	kValueLabel->SetText(AmountText(info, mail));
	kTimeLabel->SetText(
		mail.RemainTime.IsSet() ? GetRemainTime(info, eTimeFormatStyle::MaxMinute, mail.RemainTime, true) : std::string());
}

void UIMailPopup::OnAwake()
{
	// At most one page is listed, even if more mails are held. A row passes on its index, which is
	// looked up in `_mailDataList` when it is tapped.
	kMailListInstance->Connect(
		[this] { return std::min(_mailDataList.size(), static_cast<size_t>(GameInfo::Instance().GameConfig.PageMaxMailCnt)); },
		[this](UIMailListSlot& row, int index) {
			row.UpdateSlot(index, _mailDataList[static_cast<size_t>(index)], [this, index] { OnClickSlot(index); });
		});
}

Task UIMailPopup::WaitShowCheck() { co_await MailCheck(); }

void UIMailPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	_mailDataList.clear();
	for (const auto& mail : info.MailList)
		if (!IsExpired(info, *mail)) // it may have been open for long
			_mailDataList.push_back(*mail);
	kEmptyObj->SetActive(_mailDataList.empty());
	::SetActive(kHintLabel, !_mailDataList.empty());
	kGetAllBtn->SetEnabled(!_mailDataList.empty());
	kMailCountLabel->SetText(Text("Mail_RemainCount", info.MailMaxCount));
	// Keeps the index inside the shrunken list: after the last of 5 mails is taken, index 4
	// becomes 3. An empty list gives -1, which is raised to 0.
	_selectIndex = std::max(std::min(_selectIndex, static_cast<int>(_mailDataList.size()) - 1), 0);
	Refresh(*kMailListInstance);
	if (IsFromStart())
		kMailListInstance->SpringSetFocus(_selectIndex, 0, true);
}

void UIMailPopup::OnClickSlot(int index)
{
	const GameInfo& info = GameInfo::Instance();
	const MailData mail = _mailDataList[static_cast<size_t>(index)];
	const auto product = static_cast<int>(mail.ProductIndex);
	// The row may have been drawn while the mail was still valid, so the time is checked again at
	// the tap.
	if (IsExpired(info, mail))
		return ShowTimeOutMessage(info);
	if (!IsCheckLimit(info, mail.ProductType, product, mail.ProductValue, true))
		return;
	_selectIndex = index;
	if (mail.ProductType != eREWARDTYPE::SELECT)
		return Take(Send_ReqMailTakeProduct(mail.MailUID, 0));
	// The choice comes later, when the list may have been rebuilt. The callback therefore keeps
	// the mail's id, not its index.
	Manager().ShowUI<UIRewardSelectPopup>([this, product, uid = mail.MailUID](UIRewardSelectPopup& popup) {
		popup.SetData(
			product, [this, uid](const RewardData& choice) { Take(Send_ReqMailTakeProduct(uid, static_cast<int>(choice.UID))); });
	});
}

void UIMailPopup::OnClick_AllGet()
{
	const GameInfo& info = GameInfo::Instance();
	// No result at all is reported as expiry; a result without ids means that there are mails, but
	// none to take now.
	const auto taken = CollectMailsToTake(info, _mailDataList);
	if (!taken)
		return ShowTimeOutMessage(info);
	if (taken->uids.empty())
		return ShowToast(Text("Msg_Mail_AllGet_None"));
	_selectIndex = 0;
	_taking.Start(TakeAll());
}

Task UIMailPopup::CheckReciveMail(Request request)
{
	const Reply reply = co_await request;
	if (!reply)
		co_return;
	co_await MailCheck();
	RenewalFromStart();
	co_await ShowRewards(false);
}

Task UIMailPopup::TakeAll()
{
	const GameInfo& info = GameInfo::Instance();
	std::vector<RewardData> rewards;
	bool leavesSome = false;
	std::set<uint64_t> asked;
	// Collects anew on every round, because the redraw at the end of the round has refilled
	// `_mailDataList`.
	for (auto taken = CollectMailsToTake(info, _mailDataList); taken; taken = CollectMailsToTake(info, _mailDataList))
	{
		leavesSome = taken->leavesForLackOfRoom;
		const size_t before = asked.size();
		// Ids 1, 2, 3 make the set grow to 3. If the next page holds only 2 and 3, it stays at 3
		// and the loop ends.
		asked.insert(taken->uids.begin(), taken->uids.end());
		if (asked.size() == before) // nothing is left, or the server lists what was taken again and again
			break;
		// A failure ends the loop, not the task: rewards of earlier pages are still shown below.
		const Reply reply = co_await Send_ReqMailTakeProductList(taken->uids);
		if (!reply)
			break;
		// Emptied as it is read, so that no page's rewards are counted twice.
		const std::vector<RewardData> page = std::exchange(GameInfo::Notes().RewardList, {});
		rewards.insert(rewards.end(), page.begin(), page.end());
		co_await MailCheck();
		RenewalFromStart();
	}
	// Put back as one list, so that the player sees a single reward popup for all pages.
	GameInfo::Notes().RewardList = std::move(rewards);
	co_await ShowRewards(leavesSome);
}

Task UIMailPopup::ShowRewards(bool leavesSome)
{
	co_await ItemPurchaseAsyncTask();
	if (!GameInfo::Instance().RewardList.empty())
		Manager().ShowUI<UIRewardGetPopup>([leavesSome](UIRewardGetPopup& popup) {
			// The toast waits for the popup's callback; without rewards there is no popup, and it
			// appears at once.
			if (leavesSome)
				popup.SetCallBack([] { ShowToast(Text("Msg_Mail_AllGet_Full")); });
		});
	else if (leavesSome)
		ShowToast(Text("Msg_Mail_AllGet_Full"));
}
