#include "game/ui/common/info/UISellConfirmPopup.h"

#include "engine/widget/UIKit.h"
#include "game/base/Formats.h"
#include "game/requests/ArtifactRequests.h"
#include "game/requests/UnitRequests.h"
#include "game/rules/Artifacts.h"
#include "game/rules/Names.h"
#include "game/rules/Pictures.h"
#include "game/rules/UnitValues.h"
#include "game/screens/CommonUIManager.h"
#include "game/screens/ShowUntilClosed.h"
#include "game/ui/common/DoubleTap.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/rewards/UIRewardGetPopup.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/slots/UIItemListSlot.h"

std::function<void()> CloseAfterSale(FComponent& popup)
{
	return [popup = Ref<FComponent>(&popup)] {
		if (popup)
			popup->CloseUI();
	};
}

static bool HasPupils(const std::vector<MissedThing>& missed)
{
	return std::ranges::any_of(missed, [](const MissedThing& one) { return one.thing.Type == eREWARDTYPE::UNIT; });
}

/// The list shows four at a time, and a legend must not be the fifth, nor whoever would be missed.
static std::vector<MissedThing> RarestFirst(std::vector<MissedThing> missed)
{
	std::ranges::stable_sort(missed, std::greater(), [](const MissedThing& one) {
		const UnitRow* unit =
			one.thing.Type == eREWARDTYPE::UNIT ? GameInfo::Instance().GameTable->FindUnit(one.thing.Index) : nullptr;
		const eRarityType rarity = unit ? unit->Rarity : eRarityType::NONE;
		return std::tuple(rarity == eRarityType::Rarity_Legend, one.reason != eMissed::None, rarity);
	});
	return missed;
}

static bool IsPudding(const MissedThing& one)
{
	const UnitRow* unit =
		one.thing.Type == eREWARDTYPE::UNIT ? GameInfo::Instance().GameTable->FindUnit(one.thing.Index) : nullptr;
	return unit && unit->Rarity == eRarityType::Rarity_Common;
}

/// Why one of those who leave together might be missed, although nobody has trained him yet.
static eMissed ReasonToPause(const GameInfo& info, eGrowth step, const UnitData& unit, const std::vector<UnitRef>& leaving)
{
	const eRarityType rarity = unit.TableData->Rarity;
	bool staysOne = rarity == eRarityType::Rarity_Common, canLearn = false; // puddings go gladly
	for (const UnitRef& copy : info.UnitList)
		if (copy->TableID == unit.TableID && std::ranges::count(leaving, copy->UnitUID, &UnitData::UnitUID) == 0)
		{
			staysOne = true;
			canLearn |= CountSkillLevelsLeft(info, *copy) > 0;
		}
	if (canLearn && step != eGrowth::Skill && rarity >= eRarityType::Rarity_Epic) // these come seldom
		return eMissed::RaisesSkills;
	if (staysOne && step == eGrowth::Skill && unit.Grade + 1 == info.GameConfig.UnitMaxGrade) // five of them make a sixth star
		return eMissed::RaisesGrades;
	return staysOne ? eMissed::None : eMissed::LastCopy;
}

TaskOf<bool> AskToLetGo(GrowthStep step, std::vector<MaterialSlotData> materials)
{
	const GameInfo& info = GameInfo::Instance();
	std::vector<MissedThing> missed = FindMissedMaterials(info, step, materials);
	const std::vector<UnitRef> leaving = UnitsAmong(materials);
	const auto isPupil = [](const UnitRef& unit) { return unit->TableData->Rarity != eRarityType::Rarity_Common; };
	if (HasPupils(missed) || std::ranges::any_of(leaving, isPupil)) // puddings go gladly
		for (const UnitRef& unit : leaving)                         // the question is about all who would leave
			if (std::ranges::count(missed, unit->UnitUID, [](const MissedThing& one) { return one.thing.UID; }) == 0)
				missed.emplace_back(RewardData(unit->UnitUID, eREWARDTYPE::UNIT, unit->TableID, 1, false),
					ReasonToPause(info, step.kind, *unit, leaving));
	if (missed.empty())
		co_return true;
	const auto isAccepted = std::make_shared<bool>(false);
	Task question =
		ShowUntilClosed<UISellConfirmPopup>([missed = std::move(missed), isAccepted, step](UISellConfirmPopup& popup) {
			popup.SetData_Material(
				missed, [isAccepted] { *isAccepted = true; }, step);
		});
	co_await question;
	co_return *isAccepted;
}

void UIMissedListSlot::UpdateSlot(int index, const MissedThing& missed)
{
	kItemSlot->UpdateSlot_RewardData(index, missed.thing);
	kNameLabel->SetText(GetRewardName(GameInfo::Instance(), missed.thing.Type, missed.thing.Index));
	const bool isSpare = missed.reason == eMissed::None;
	kReasonLabel->SetText(Text(isSpare && IsPudding(missed) ? "Missed_Pudding" : "Missed_" + EnumText(missed.reason)));
	const bool isChoice = missed.reason == eMissed::RaisesGrades || missed.reason == eMissed::RaisesSkills;
	kReasonLabel->SetColor(GetWorld().Get<UIKit>().ThemeColor(isSpare ? "good" : isChoice ? "close" : "bad"));
}

// The popup -----------------------------------------------------------------------------------------------------------

void UISellConfirmPopup::OnAwake()
{
	kMissedFList->Connect([this] { return _missedList.size(); },
		[this](UIMissedListSlot& row, int index) { row.UpdateSlot(index, _missedList[static_cast<size_t>(index)]); });
}

void UISellConfirmPopup::InitData()
{
	_unitList.clear();
	_artifactList.clear();
	_missedList.clear();
	_step = {};
}

void UISellConfirmPopup::SetData_Unit(std::vector<UnitRef> units, std::function<void()> callback)
{
	_kind = eKind::Units;
	_unitList = std::move(units);
	_callBack = std::move(callback);
}

void UISellConfirmPopup::SetData_Artifact(std::vector<ArtifactRef> cores, std::function<void()> callback)
{
	_kind = eKind::Artifacts;
	_artifactList = std::move(cores);
	_callBack = std::move(callback);
}

void UISellConfirmPopup::SetData_Material(std::vector<MissedThing> missed, std::function<void()> callback, const GrowthStep& step)
{
	_kind = eKind::Material;
	_step = step;
	_missedList = RarestFirst(std::move(missed));
	_callBack = std::move(callback);
}

std::string UISellConfirmPopup::KindName() const
{
	return Text(_kind == eKind::Units ? "LobbySubMenu_Vandrel" : "UnitPanel_Equipment");
}

/// Things are sold, and pupils go home.
std::string UISellConfirmPopup::Verb() const { return Text(_kind == eKind::Units ? "UnitSell_SendHome" : "UI_Sell"); }

/// What goes, or the skill that it goes for: the page shows four.
std::string UISellConfirmPopup::Title() const
{
	if (_kind != eKind::Material)
		return Format("{0} · {1} {2}", Verb(), KindName(), ToCount(_unitList.size() + _artifactList.size()));
	if (_step.kind != eGrowth::Skill || !_step.unit)
		return Text("NoticeTitle");
	const UnitSkillRow* skill = _step.unit->SKillList.at(static_cast<size_t>(_step.skillIndex)).TableData;
	return Format("{0} · {1}", Text("Skill_Up_Tab"), skill ? Text(skill->Name) : "");
}

void UISellConfirmPopup::Renewal()
{
	const bool isSale = _kind != eKind::Material;
	kTitleLabel->SetText(Title());
	kShopObj->SetActive(isSale);
	kTrainingObj->SetActive(!isSale && !_step.unit);
	ShowTexture(kTrainedTex, _step.unit ? GetUnitFullTexture(_step.unit->TableData->Icon) : "");
	kSaleObj->SetActive(_missedList.empty());
	kMissedObj->SetActive(!_missedList.empty());
	if (_missedList.empty())
		return ShowSale();
	kQuestionLabel->SetText(Text(_kind == eKind::Units ? "UnitSell_Missed"
			: isSale                                   ? "Popup_SellMissed"
			: !HasPupils(_missedList)                  ? "Popup_Skillbook_ConfirmUse"
													   : "Popup_UnitMaterialUse"));
	SetButtonText(*kLetGoBtn, isSale ? Verb() : Text("Confirm"));
	Refresh(*kMissedFList);
}

void UISellConfirmPopup::ShowSale()
{
	const GameInfo& info = GameInfo::Instance();
	int64_t gold = 0;
	for (const UnitRef& unit : _unitList)
		gold += GetUnitSellPrice(info, *unit);
	for (const ArtifactRef& core : _artifactList)
		gold += GetArtifactSellPrice(info, *core);
	const std::string note = _kind == eKind::Units ? Text("UnitSell_ForGood") : "";
	ShowText(kWarningLabel, FindMissed().empty() ? note : Text("Popup_SellAskWarning", KindName()));
	SetButtonText(*kSaleObj->FindBelow("ConfirmBtn")->Find<Button>(), Verb());
	kGoldLabel->SetText(ToCount(gold));
	const int honor = GetUnitSellTotalHonor(info, _unitList);
	kHonorObj->SetActive(honor > 0);
	kHonorLabel->SetText(ToCount(honor));
}

std::vector<MissedThing> UISellConfirmPopup::FindMissed() const
{
	const GameInfo& info = GameInfo::Instance();
	return _kind == eKind::Units ? FindMissedUnits(info, _unitList, eUnitUse::Sale) : FindMissedArtifacts(info, _artifactList);
}

void UISellConfirmPopup::OnClick_Confirm()
{
	_missedList = RarestFirst(FindMissed());
	if (_missedList.empty())
		return void(StartTask(Sell()));
	RenewalFromStart();
	StartTask(IgnoreSecondTap()); // which would let them go unread
}

void UISellConfirmPopup::OnClick_LetGo()
{
	if (_kind != eKind::Material)
		return void(StartTask(Sell()));
	Notify(_callBack);
	CloseUI();
}

Task UISellConfirmPopup::Sell()
{
	const auto block = CommonUIManager::Instance().HoldBlock();
	const bool sellsUnits = _kind == eKind::Units;
	const bool bringsHonor = kHonorObj->IsActiveSelf();
	CloseUI();
	const Request sale = sellsUnits ? Send_ReqUnitSell(_unitList) : Send_ReqArtifactDispose(_artifactList);
	const Reply reply = co_await sale;
	if (!reply)
		co_return;
	if (bringsHonor)
		Manager().ShowUI<UIRewardGetPopup>([](UIRewardGetPopup& popup) { popup.SetData("UnitSell_SellResult"); });
	else
	{
		GameInfo::Notes().RewardList.clear(); // or the next reward popup would show this gold
		ShowToast(Text(sellsUnits ? "UnitSell_SellResult" : "OnAck_ArtifactSellResult"));
	}
	Notify(_callBack);
}
