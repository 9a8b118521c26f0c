#include "Sweep.h"

#include "game/demo/LayoutSamples.h"
#include "game/ui/common/rewards/UIRewardGetPopup.h"
#include "game/ui/common/skills/UISkillDetailPopup.h"

using enum eREWARDTYPE;

static void Reward(Player& player)
{
	player.Info().RewardList = { { GOODS, 0, 25'000 }, { ITEM, 101003, 4 }, { UNIT, 7, 1 }, { UNITWEAPON, 101, 1 } };
}

static const Visits visits = {
	Visit<UIBuffInfoPopup>([](auto& popup) { popup.SetData(eBuffType::Provocation); }),
	Visit<UISkillDetailPopup>([](auto& popup) { popup.SetData(UnitSkillData(GameInfo::Instance(), 102, 101, 3), true); }),
	Visit<UIRewardGetPopup>().Given(Reward).Then([](Player& player) { player.Wait(1); }),
	Visit<UIFigureSample>(),
	Visit<UIDetailSample>(),
	Visit<UICardsSample>(),
	Visit<UIGridSample>().Then([](Player& player) { player.TapText(Text("Filter_ALL")); }),
	Visit<UIGridSample>().As("Empty").Then([](Player& player) { player.Tap("EmptyTab"); }),
};
