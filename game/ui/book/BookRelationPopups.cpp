/*
 * Shows the relations between units as a list and as a page for each, and takes the reward of a
 * complete one. The list hands each row a RelationRef, and the row hands it on to the page it
 * opens. Rows and page read the member ids from the relation's UnitList and ask the book whether
 * each is registered. On the page, a relation with a story goes to the scenario player, and one
 * without asks the server for the reward directly.
 */
#include "game/ui/book/BookRelationPopups.h"

#include "game/requests/UnitRequests.h"
#include "game/rules/Names.h"
#include "game/rules/Pictures.h"
#include "game/screens/CommonUIManager.h"
#include "game/screens/PupilPictures.h"
#include "game/state/BookData.h"
#include "game/state/Cells.h"
#include "game/ui/book/BookDetailPopups.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/story/ScenarioMgr.h"

static bool IsRegistered(int unitId) { return GameInfo::Instance().CheckBook(eREWARDTYPE::UNIT, unitId); }
// An empty AODesc means that the relation has no account option. The list uses this to choose what
// its one reward slot shows, the page to show or hide a second slot.
static bool HasOption(const RelationData& relation) { return !std::string_view(relation.TableData->AODesc).empty(); }

// Shared by the row's button and the page's. UnitList is text, and NumbersIn turns it into the ids
// for the battle.
static void AskForPreview(const UnitRelationRow& relation)
{
	AskForSkillPreview(Text("Book_RelationSkillPreviewDesc", Text(relation.Name)), NumbersIn(relation.UnitList));
}

// Rows ----------------------------------------------------------------------------------------------------------------

void UIBookRelationRewardSlot::UpdateSlot(const RelationData& relation, bool isDimd)
{
	// The reward is always of type GOODS; RewardType goes where the other calls put an id.
	kItemSlot->UpdateSlot(
		0, eREWARDTYPE::GOODS, static_cast<int>(relation.TableData->RewardType), relation.TableData->RewardValue);
	kDimdSpr->SetActive(isDimd);
	kCheckSpr->SetActive(relation.Flag);
	// UpdateSlot_NeedUnit may have left the lock on, so it is cleared here.
	kLockSpr->SetActive(false);
}

void UIBookRelationRewardSlot::UpdateSlot_Option(const RelationData& relation, bool isDimd)
{
	// Sets the marks first and then replaces the item. In the other order the goods would cover
	// the option.
	UpdateSlot(relation, isDimd);
	kItemSlot->UpdateSlot(0, eREWARDTYPE::C_RELATIONOPTION, relation.Id, 0);
}

// A needed unit has no dimming or check, so both are hidden in case the slot showed a reward
// before; the lock stands for a unit not yet registered.
void UIBookRelationRewardSlot::UpdateSlot_NeedUnit(int unitId)
{
	kItemSlot->UpdateSlot(0, eREWARDTYPE::UNIT, unitId, 0);
	Hide(kDimdSpr, kCheckSpr);
	kLockSpr->SetActive(!IsRegistered(unitId));
}

void UIBookRelationListSlot::UpdateSlot(RelationRef relation)
{
	// Must come first: the lines below read _data, and the parameter is empty-handed after the
	// move. The taps need it later too.
	_data = std::move(relation);
	const std::vector<int> members = NumbersIn(_data->TableData->UnitList);
	kNameLabel->SetText(Text(_data->TableData->Name));
	FillRows(kCharSlotArr, members.size(), [&members](UIUnitLinkListSlot& slot, size_t i) {
		slot.UpdateSlot(members[i], IsRegistered(members[i]));
		slot.EffectHide();
	});
	// A row has room for one reward, so the option goes before the goods; the page shows both.
	// Neither is dimmed here, as kLockObj marks an incomplete relation.
	HasOption(*_data) ? kRewardSlot->UpdateSlot_Option(*_data, false) : kRewardSlot->UpdateSlot(*_data, false);
	kNotice->SetActive(_data->IsCanGetReward());
	kLockObj->SetActive(!_data->IsAllUnitCollect);
}

void UIBookRelationListSlot::OnClick_Slot()
{
	// The page gets its own copy of the reference, so it keeps its relation when this row is given
	// another.
	FManager::Instance().ShowUI<UIBookRelationDetailPopup>(
		[relation = _data](UIBookRelationDetailPopup& popup) { popup.SetData(relation); });
}

void UIBookRelationListSlot::OnClick_SkillPreviewBtn() { AskForPreview(*_data->TableData); }

// The list ------------------------------------------------------------------------------------------------------------

void UIBookRelationPopup::OnAwake()
{
	kRelaitonFList->Connect([this] { return _relationList.size(); },
		[this](UIBookRelationListSlot& row, int index) { row.UpdateSlot(_relationList[static_cast<size_t>(index)]); });
}

void UIBookRelationPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	kCountLabel->SetText(GetCurrentMaxString(info, info.GetRelationCount(), info.GetRelationMaxCount()));
	// Replaced before the refresh below, whose callbacks read the size and the rows from it.
	_relationList = GetBookRelations(info);
	kEmptyObj->SetActive(_relationList.empty());
	kRelaitonFList->RefreshNotMoveAllItem();
}

// The page ------------------------------------------------------------------------------------------------------------

void UIBookRelationMemberUnit::SetUnit(int unitId, bool isFirst, bool isComplete)
{
	// An unknown id gives null, and then no portrait is named.
	const UnitRow* unit = GameInfo::Instance().GameTable->FindUnit(unitId);
	ShowTexture(kPortraitTex, unit ? GetPupilPicture(unit->Icon, ePupilPose::Rest) : "");
	// White leaves the portrait's colours as they are; the dark tint makes an unregistered unit a
	// shadow.
	kPortraitTex->SetColor(GetHexColor(IsRegistered(unitId) ? "FFFFFF" : "30364C"));
	kUnitSlot->UpdateSlot(unitId, IsRegistered(unitId));
	// The link leads to the member before, so the first has none: three members show two links.
	kLinkObj->SetActive(!isFirst);
	// Lit by the whole relation and not by the pair, so all links light up together.
	kLinkOnObj->SetActive(isComplete);
}

void UIBookRelationDetailPopup::Renewal()
{
	const UnitRelationRow& row = *_data->TableData;
	const std::vector<int> members = NumbersIn(row.UnitList);
	// Asked of the book afresh at each renewal. An empty member list would count as complete,
	// since all_of is true for no elements.
	const bool isComplete = std::ranges::all_of(members, IsRegistered);
	kTitleLabel->SetText(Text(row.Name));
	FillRows(kRelationUnitSlotList, members.size(),
		[&](UIBookRelationMemberUnit& member, size_t i) { member.SetUnit(members[i], i == 0, isComplete); });
	// Comes after the members are filled in, because their number differs between relations.
	kRelationTable->Reposition();
	kRelationAnim->SetActive(isComplete);

	const std::vector<ArtifactOptData> options = ReadOptions(row.OptType, row.OptValue);
	FillRows(kBonusStatArr, options.size(),
		[&options](UIStatsUnit& line, size_t i) { line.UpdateAddStatsUnit(options[i].OptType, options[i].OptValue); });
	const UnitSkillRow* skill = GameInfo::Instance().GameTable->FindUnitSkill(row.RelationSkill);
	kRelationSkillSlot->UpdateSlot_SkillID(row.RelationSkill);
	// A relation whose skill is not in the table gets an empty name.
	kSkillNameLabel->SetText(skill ? Text(skill->Name) : "");

	// The rewards stay dimmed, and the story button off, until every member is registered.
	kRewardSlot->UpdateSlot(*_data, !isComplete);
	kRewardOptionSlot->SetActive(HasOption(*_data));
	if (HasOption(*_data))
		kRewardOptionSlot->UpdateSlot_Option(*_data, !isComplete);
	kStoryOnBtn->SetEnabled(isComplete);
}

// This button also serves relations without a story, where it takes the reward at once.
void UIBookRelationDetailPopup::OnClick_Story()
{
	if (std::string_view(_data->TableData->StoryID).empty())
		StartTask(FinishStoryCallback());
	else
		ScenarioMgr::Instance().ShowRelationVisualNovel(*_data);
}

void UIBookRelationDetailPopup::OnClick_SkillPreviewBtn() { AskForPreview(*_data->TableData); }

Task UIBookRelationDetailPopup::FinishStoryCallback()
{
	// Without a reward to take, a further tap ends here and sends nothing.
	if (!_data->IsCanGetReward())
		co_return;
	// Held in the coroutine until it returns, so it spans the wait for the reply and ends on the
	// failure path too.
	const auto block = CommonUIManager::Instance().HoldBlock();
	const Reply reply = co_await Send_GetRelationReward(_data->Id);
	// A failed request shows no reward window.
	if (!reply)
		co_return;
	Manager().ShowUI(eScreen::RewardGetPopup);
}
