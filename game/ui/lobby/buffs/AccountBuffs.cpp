/*
 * Shows the account's bonuses as a bar of icons, as a list of running buffs, and as effects broken
 * down by source. The bar and the list read the enabled buffs anew in each Renewal, which their
 * OnFrame repeats on a timer. The effect popup gives each entry of kEffects a slot, and the slot
 * asks the functions of kSources for their shares and combines them. Folding a slot changes its
 * height, so it calls back to the popup, which lays out the table again.
 */
#include "game/ui/lobby/buffs/AccountBuffs.h"

#include "game/rules/AccountOptions.h"
#include "game/rules/Names.h"
#include "game/rules/Pictures.h"
#include "game/rules/TimeTexts.h"
#include "game/state/ProgressData.h"
#include "game/state/ServerTime.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/shop/UIShopPopup.h"
#include "game/ui/slots/HoldableSlot.h"

using enum eAccountOptionType;

// Each pair is an option type and its condition. For tickets the condition is the ticket type,
// which is why one type can stand here twice.
static constexpr AccountEffectData kEffects[] = { { AOUp_Stage_UnitExp, 0 }, { AOUp_Stage_Gold, 0 },
	{ AOUp_TicketRegen_MaxCnt, static_cast<int>(eTICKETTYPE::AP) },
	{ AOUp_TicketDaily_MaxCnt, static_cast<int>(eTICKETTYPE::DISPOSITION) },
	{ AOUp_TicketDaily_MaxCnt, static_cast<int>(eTICKETTYPE::AUTO_BATTLE) }, { AOUp_Stage_MultiMaxCnt, 0 },
	{ AOUp_Stage_TacticsRewardValue, 0 }, { AODn_Equip_UnEquipPrice, 0 }, { AODn_Equip_LvUpCost, 0 } };

struct EffectSource
{
	const char* key;
	float (*value)(const GameInfo&, eAccountOptionType, int);
};
// The value functions share one signature, so UpdateSlot can ask them in a loop. The order here is
// the order of the unfolded lines.
static constexpr EffectSource kSources[] = { { "Popup_AccountOption_Clan", GetAccountOptionValue_School },
	{ "Popup_AccountOption_Membership", GetAccountOptionValue_Monthly },
	{ "Popup_AccountOption_Buff_Txt", GetAccountOptionValue_Buff },
	{ "Popup_AccountOption_GuerrillaCamp", GetAccountOptionValue_Guerrilla },
	{ "Common_Word_Relation", GetAccountOptionValue_Relation }, { "QUEST_ARENA_TOWER", GetAccountOptionValue_Tower } };

void UIAccountBuffSlot::UpdateSlot(const AccountBuffData& buff)
{
	// Slots are filled again with either kind, so both overloads must set the flag that
	// OnClick_Slot reads.
	_isMonthly = false;
	ShowTexture(kIconTex, GetAccountBuffIconTexture(buff.TableData));
}

void UIAccountBuffSlot::UpdateSlot(const MonthlyFeeData& pass)
{
	_isMonthly = true;
	ShowTexture(kIconTex, GetRewardIconTexture(Format("Monthly_Icon_{0}", pass.TableID)));
}

void UIAccountBuffSlot::OnClick_Slot()
{
	if (_isMonthly)
		FManager::Instance().ShowUI<UIShopPopup>([](UIShopPopup& shop) { shop.SetData(eStoreSubType::Shop_Monthly); });
	else
		FManager::Instance().ShowUI<UIAccountBuffInfoPopup>();
}

/// Buffs run out while the player looks at them.
template <class Shown>
static void RedrawNowAndThen(Shown& shown, float& sinceRedraw)
{
	constexpr float kSeconds = 20;
	// Counts real time up to 20 seconds. A Renewal from elsewhere does not restart the count.
	sinceRedraw += World::Current().RealFrameTime();
	if (sinceRedraw < kSeconds)
		return;
	sinceRedraw = 0;
	shown.Renewal();
}

void UIAccountBuffBar::OnFrame() { RedrawNowAndThen(*this, _sinceRedraw); }

void UIAccountBuffInfoPopup::OnFrame() { RedrawNowAndThen(*this, _sinceRedraw); }

void UIAccountBuffBar::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	std::vector<const MonthlyFeeData*> passes;
	// A pass counts only with a table row, an ApplyDay of at least 1 and an end later than the
	// server's time.
	for (const auto& pass : info.MonthlyFeeList)
		if (pass->TableData && pass->TableData->ApplyDay >= 1 && pass->EndTime > GetCurrentServerTime(info))
			passes.push_back(pass.get());
	const auto buffs = info.GetEnableAccountBuff();
	FillRows(kAccountBuffSlotList, passes.size() + buffs.size(), [&](UIAccountBuffSlot& slot, size_t i) {
		// Buffs continue where the passes end: with 2 passes, i = 2 shows buffs[0].
		i < passes.size() ? slot.UpdateSlot(*passes[i]) : slot.UpdateSlot(*buffs[i - passes.size()]);
	});
	kAccountLastBuffObj->SetActive(passes.size() + buffs.size() > kAccountBuffSlotList.size());
}

void UIAccountBuffInfoListSlot::UpdateSlot(const AccountBuffData& buff)
{
	const GameInfo& info = GameInfo::Instance();
	const AccountOptionRow* row = buff.TableData;
	ShowTexture(kIconTex, GetAccountBuffIconTexture(row));
	// A buff without a table row gets empty texts, but its remaining time is still shown.
	kNameLabel->SetText(row ? GetAccountOptionName(info, row->Type, row->Condition) : "");
	kDescLabel->SetText(row ? GetAccountOptionDesc(info, *row, 0) : "");
	kRemainTimeLabel->SetText(GetRemainTime(info, eTimeFormatStyle::MaxMinute, buff.EndTime, true));
}

void UIAccountBuffInfoPopup::OnAwake()
{
	kMainFList->Connect([this] { return _buffList.size(); },
		[this](UIAccountBuffInfoListSlot& row, int index) { row.UpdateSlot(*_buffList[static_cast<size_t>(index)]); });
}

void UIAccountBuffInfoPopup::Renewal()
{
	kTitleLabel->SetKey("Popup_AccountOption_Buff_Txt");
	// The shared pointers keep the listed buffs alive until the next Renewal, since rows are
	// filled from this list by index.
	_buffList = GameInfo::Instance().GetEnableAccountBuff();
	Refresh(*kMainFList);
	kEmpty->SetActive(_buffList.empty());
}

void UIAccountEffectSlot::UpdateSlot(const AccountEffectData& effect, std::function<void()> callback)
{
	const GameInfo& info = GameInfo::Instance();
	const std::string type = EnumText(effect.Type);
	const bool isBonus = IsUpAccountOption(effect.Type);
	float total = 0;
	FillRows(kSubList, std::size(kSources), [&](UITwoLabelUnit& line, size_t i) {
		const float value = kSources[i].value(info, effect.Type, effect.Condi);
		// Bonuses add up: 0.1 and 0.2 give 0.3. Reductions each apply to what the others left: 1 -
		// 0.9 * 0.8 = 0.28, so the total stays within 1 while each value does.
		total = isBonus ? total + value : 1 - (1 - total) * (1 - value);
		// A source that adds nothing has no line.
		line.SetActive(value > 0);
		line.SetLabel(Text(kSources[i].key), GetAccountOptionValueString(type, value));
	});
	kNameLabel->SetText(GetAccountOptionName(info, type, effect.Condi));
	kValueLabel->SetText(info.Texts.GetColoredText(isBonus ? eTextColor::Text_Green : eTextColor::Text_Red,
		(isBonus ? "+" : "-") + GetAccountOptionValueString(type, total)));
	_callBack = std::move(callback);
	// _isOpen is not reset, so a redraw keeps an unfolded row unfolded.
	Refresh();
}

void UIAccountEffectSlot::Refresh()
{
	kArrowSpr->SetFlip(_isOpen ? eFlip::None : eFlip::Vertical);
	::SetActive(kGrid, _isOpen);
	kGrid->Reposition();
}

void UIAccountEffectSlot::OnClick_Slot()
{
	_isOpen = !_isOpen;
	Refresh();
	// Comes after Refresh, so that the owner lays out the new height.
	Notify(_callBack);
}

void UIAccountEffectInfoPopup::InitComponent()
{
	Renewal();
	kScrollView->ResetPosition();
}

void UIAccountEffectInfoPopup::Renewal()
{
	kTitleLabel->SetKey("AccountEffect_Title");
	// Each row's callback leads to RefreshTable.
	GrowRows(kEffectSlotList, std::size(kEffects),
		[this](UIAccountEffectSlot& row, size_t i) { row.UpdateSlot(kEffects[i], [this] { RefreshTable(); }); });
	RefreshTable();
}

void UIAccountEffectInfoPopup::RefreshTable()
{
	// The rows are placed first, then the old bounds are dropped, and only then is the view pulled
	// back inside the new ones. Folding a row near the end could otherwise leave the view past the
	// content.
	kTable->Reposition();
	kScrollView->InvalidateBounds();
	kScrollView->RestrictWithinBounds(true);
}

void UIAccountEffectInfoPopup::OnFrame()
{
	// Hints at more rows below, and goes out once the view is past 0.95 of the way down.
	kArrow->SetActive(kScrollView->CanMoveVertically() && kScrollView->DragAmount().y <= 0.95f);
}
