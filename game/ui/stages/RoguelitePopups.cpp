/*
 * Shows how long a roguelite run has left, resets it, and offers the cards that can be picked.
 * Each popup loads the run in WaitShowCheck and keeps just the part it needs; Renewal draws from
 * that without asking again. A reset updates the stored end time from its own reply, while a
 * successful pick closes the card popup.
 */
#include "game/ui/stages/RoguelitePopups.h"

#include "game/protocol/StageRecords.h"
#include "game/requests/StageRequests.h"
#include "game/rules/Pictures.h"
#include "game/rules/TimeTexts.h"
#include "game/state/ServerTime.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/widgets/Fill.h"

/// An empty run where there is none, or the request has failed.
static TaskOf<PktMsgRogueliteUserInfo> AskForRun()
{
	const Reply reply = co_await Send_ReqGetRogueliteUserInfo();
	const PktMsgRoguelite* state = reply.Record<PktMsgRoguelite>();
	co_return state ? state->info_ : PktMsgRogueliteUserInfo();
}

Task UIRougeliteStartResetPopup::WaitShowCheck()
{
	const PktMsgRogueliteUserInfo run = co_await AskForRun();
	_endTime = TimeParse(run.endTM_.tm_);
}

void UIRougeliteStartResetPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	// A run whose end has passed counts as no run, even if the server still sent its end time.
	const bool isRunning = _endTime > GetCurrentServerTime(info);
	kEndTimeLabel->SetText(
		isRunning ? GetRemainTime(info, eTimeFormatStyle::MaxMinute, _endTime, true) : Text("Roguelite_NoRun"));
	kResetBtn->SetActive(info.NetFlag);
}

void UIRougeliteStartResetPopup::OnClick_ResetBtn()
{
	// The window may be gone by the time the player answers, so the lambda holds a reference it
	// can test instead of `this`.
	AskLoss(Text("NoticeTitle"), Text("Roguelite_Reset_Desc"), [self = Ref<UIRougeliteStartResetPopup>(*this)] {
		if (self)
			self->StartTask(self->Reset());
	});
}

Task UIRougeliteStartResetPopup::Reset()
{
	const Reply reply = co_await Send_ReqRogueliteReset();
	// If the reset fails, the old end time stays and the redraw shows the run as before.
	if (const auto* reset = reply.Record<PktMsgRogueliteResetAck>())
		_endTime = TimeParse(reset->info_.info_.endTM_.tm_);
	Renewal();
}

void UIRogueliteCardSlot::UpdateSlot(const RogueliteCardRow& card, std::function<void()> onPick)
{
	_onPick = std::move(onPick);
	ShowTexture(kIconTex, GetSkillIconTexture(card.Icon));
	ShowRarity(*kRareSpr, *kRareLabel, card.Rarity);
	kNameLabel->SetText(Text(card.Name));
	kDescLabel->SetText(FLocalizeString::Instance().GetText_SkillDesc(card.Desc, kDescLabel->GetColor()));
}

Task UIRogueliteSelectCardPopup::WaitShowCheck()
{
	const PktMsgRogueliteUserInfo run = co_await AskForRun();
	// Emptied first, so a repeated load doesn't add to the old offer. Ids without a table row are
	// dropped: three ids with one unknown give two cards.
	_offer.clear();
	for (const uint32_t id : run.progression_.selections_)
		if (const RogueliteCardRow* card = GameInfo::Instance().GameTable->FindRogueliteCard(static_cast<int>(id)))
			_offer.push_back(card);
}

void UIRogueliteSelectCardPopup::Renewal()
{
	kEmptyObj->SetActive(_offer.empty());
	FillRows(kCardList, _offer.size(), [this](UIRogueliteCardSlot& slot, size_t i) {
		slot.UpdateSlot(*_offer[i], [this, card = _offer[i]] { StartTask(Pick(*card)); });
	});
	kGrid->Reposition();
}

// `card` is a reference held across the wait, so it has to name a table row, as _offer's entries
// do, and not something the popup owns.
Task UIRogueliteSelectCardPopup::Pick(const RogueliteCardRow& card)
{
	const Reply reply = co_await Send_ReqSetRogueliteCard(card.ID);
	// A failed request leaves the popup open with the same offer, so the player can pick again.
	if (!reply)
		co_return;
	CloseUI();
	ShowToast(Text("Roguelite_CardTaken", Text(card.Name)));
}
