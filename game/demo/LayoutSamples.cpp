#include "game/demo/LayoutSamples.h"

#include "game/base/Formats.h"
#include "game/rules/Pictures.h"
#include "game/rules/UnitSkills.h"
#include "game/rules/UnitStats.h"
#include "game/screens/PupilPictures.h"
#include "game/ui/common/rewards/UIRewardGetPopup.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/common/widgets/UICardUnit.h"
#include "game/ui/slots/UITabListSlot.h"

static constexpr int kPupils[] = { 7, 12, 19, 1 };

struct Mode
{
	const char* name;
	int picture;
};
static constexpr Mode kModes[] = { { "QUEST_CAMPAIGN", 1 }, { "QUEST_DUNGEON", 2 }, { "QUEST_DISPOSITION", 3 },
	{ "QUEST_ARENA_BATTLE", 7 }, { "QUEST_ARENA_TOWER", 6 }, { "QUEST_TACTICS_ANALYSIS", 5 } };

static std::string PictureOf(const Mode& mode) { return Format("Icon/GameMode/mode_{0}.png", mode.picture); }

/// Something of every kind that has an icon.
static std::vector<RewardData> SampleRewards()
{
	using enum eREWARDTYPE;
	return { { GOODS, 0, 128'400 }, { GOODS, 1, 300 }, { ITEM, 101003, 12 }, { UNIT, 7, 1 }, { UNITFRAGMENT, 12, 25 },
		{ ARTIFACT, 101, 0x35 }, { UNITWEAPON, 101, 1 }, { TICKET, 1, 60 }, { ARTIFACTCREATE, 1, 1 }, { RANDOM, 311, 2 },
		{ PACKAGE, 300, 1 }, { SELECT, 320, 1 }, { MONTHLY, 1, 0 }, { EMOTICON, 1, 1 }, { SCHOOL, 1, 50 } };
}

void OpenLayoutSample(int index)
{
	FManager& manager = FManager::Instance();
	if (index == 0)
		manager.ShowUI<UIFigureSample>();
	else if (index == 1)
		manager.ShowUI<UIDetailSample>();
	else if (index == 2)
		manager.ShowUI<UIGridSample>();
	else if (index == 3)
		manager.ShowUI<UICardsSample>();
	else
		manager.ShowUI<UIRewardGetPopup>(
			[](UIRewardGetPopup& popup) { popup.SetRewards(Text("GetReward_Desc"), SampleRewards()); });
}

void UIFigureSample::Renewal()
{
	constexpr int kLevel = 30;
	const GameInfo& info = GameInfo::Instance();
	const UnitRow& unit = *info.GameTable->FindUnit(kPupils[_selected]);
	ShowTexture(kFigureTex, GetPupilPicture(unit.Icon, ePupilPose::Rest));
	kNameLabel->SetText(Text(unit.Name));
	kStars->UpdateSlot(static_cast<int>(unit.Rarity), 2, true);
	kAttributeSpr->SetSprite(GetUnitAttributeTypeSprName(static_cast<int>(unit.AttributeType)));
	const BattleStats stats = GetUnitStat(info, unit, kLevel, 0);
	FillRows(kStatList, stats.size(), [&](UIStatsUnit& row, size_t i) {
		row.UpdateStatsUnit(static_cast<eBattleStats>(i), stats[i], i < 3 ? stats[i] / 8 : 0);
	});
	const std::vector<UnitSkillData> skills = GetUnitSkillList(info, unit, 0, {});
	FillRows(kSkillList, skills.size(), [&](UISkillSlot& slot, size_t i) { slot.UpdateSlot_WeaponSkill(skills[i], 0, 0, true); });
	kSkillList.back()->UpdateSlot_Aura(6, unit.SkillAuraID);
	FillRows(kUnitList, std::size(kPupils), [this](UICharListSlot& slot, size_t i) {
		slot.UpdateSlot_TID(static_cast<int>(i), kPupils[i], kLevel, 5, 2);
		slot.SetSelect(slot.Index == _selected);
		slot.SetCallBack([this](UICharListSlot& tapped) { _selected = tapped.Index, Renewal(); });
	});
	kPriceUnit->UpdateSlot(eREWARDTYPE::GOODS, 0, 12'000);
}

void UIDetailSample::OnAwake()
{
	kList->Connect([] { return std::size(kModes); },
		[this](UITabListSlot& row, int index) {
			row.UpdateSlot(index, 0, Text(kModes[index].name), index == _selected,
				[this](UITabListSlot& tapped) { _selected = tapped.MainType, Renewal(); });
			row.SetNotice(index == 1);
			row.SetTimeLimit(index == 2);
		});
}

void UIDetailSample::Renewal()
{
	const GameTable& tables = *GameInfo::Instance().GameTable;
	kList->RefreshNotMoveAllItem();
	ShowTexture(kHeroTex, Format("UI/BackGround/BGUnit_BattleMode_{0:D2}B.png", kModes[_selected].picture));
	kHeroTitleLabel->SetText(Text(kModes[_selected].name));
	kHeroLineLabel->SetText(Text("UnitPower", ToCount(12'500)));
	const auto enemies = tables.FindAllStageMonster([](const StageMonsterRow& row) { return row.Level > 20; });
	FillRows(kEnemyList, enemies.size(), [&](UICharListSlot& slot, size_t i) { slot.UpdateSlot_StageMonster(1, *enemies[i]); });
	const std::vector<RewardData> drops = SampleRewards();
	FillRows(kDropList, drops.size(), [&](UIItemListSlot& slot, size_t i) { slot.UpdateSlot_RewardData(0, drops[i * 2]); });
	kPriceUnit->UpdateSlot(eREWARDTYPE::GOODS, 1, 30);
}

void UIGridSample::OnAwake()
{
	kList->Connect([this] { return _things.size(); },
		[this](UIItemListSlot& slot, int index) {
			slot.UpdateSlot_RewardData(index, _things[static_cast<size_t>(index)]);
			slot.SetSelect(index == 2);
			slot.SetNew(index == 3);
			slot.SetLock(index == 5);
		});
	kTab->EventCallBack = [this](int, SelectEvent cause) {
		if (cause == SelectEvent::Click)
			RenewalFromStart();
		return true;
	};
}

void UIGridSample::Renewal()
{
	const GameTable& tables = *GameInfo::Instance().GameTable;
	_things.clear();
	if (kTab->kSelectTab == 0)
	{
		_things = SampleRewards();
		for (const ItemTbLRow* item : tables.FindAllItemTbL([](const ItemTbLRow&) { return true; }))
			_things.emplace_back(eREWARDTYPE::ITEM, item->ID, item->ID % 97);
	}
	else if (kTab->kSelectTab == 1)
		for (const UnitWeaponRow* weapon : tables.FindAllUnitWeapon([](const UnitWeaponRow&) { return true; }))
			_things.emplace_back(eREWARDTYPE::UNITWEAPON, weapon->ID, 1);
	Refresh(*kList);
	kEmpty->SetActive(_things.empty());
	kCountLabel->SetText(Text("HaveCnt", ToCount(_things.size())));
}

void UICardsSample::OnAwake()
{
	kList->Connect([] { return std::size(kModes); },
		[](UICardUnit& card, int index) {
			card.UpdateSlot({ .picture = PictureOf(kModes[index]),
				.name = Text(kModes[index].name),
				.line = Text("UnitPower", ToCount(4'000 * (index + 1))),
				.lock = index >= 3 ? Text("UnLock_Rank_Msg", 20) : "",
				.hasNotice = index == 1 });
		});
}
