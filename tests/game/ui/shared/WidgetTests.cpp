/*
 * Puts single widgets on top of an open popup and checks how they react to taps, holds and the
 * passing of time. SetUp() opens the host popup, and Place() then builds a widget under it, so a
 * test can call the widget's own methods and watch the result through the player. The toast test
 * stands apart: it needs the lobby scene and therefore brings its own player.
 */
#include "engine/widget/Panel.h"
#include "game/screens/UIAssets.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/skills/ToolTips.h"
#include "game/ui/common/skills/UIActionBtnUnit.h"
#include "game/ui/common/skills/UISkillDetailPopup.h"
#include "game/ui/common/skills/UISkillInfoUnit.h"
#include "game/ui/common/widgets/AccountUnits.h"
#include "game/ui/common/widgets/PriceUnits.h"
#include "game/ui/lobby/charge/UIAPChargePopup.h"
#include "tests/support/game/Player.h"
#include "tests/support/game/Sight.h"

#include <gtest/gtest.h>

class SharedWidgets : public testing::Test
{
protected:
	void SetUp() override { host = &player.Open<UIAPChargePopup>().Owner(); }

	// Builds the widget, moves it, lifts its panel above the host's and only then switches it on.
	// T must be a component that the created object has, since the result of Find is dereferenced
	// unchecked.
	template <class T>
	T& Place(const std::string& address, const Vec2& position = Vec2(0))
	{
		Object& made = *CreateUIObject(address, eResourceLoadType::Lobby, *host);
		made.SetLocalPosition(Vec3(position.x, position.y, 0));
		if (Panel* panel = made.Find<Panel>()) // the screen numbered its panels when it opened
			panel->SetDepth(host->Find<FComponent>()->GetPanelDepth() + 1);
		made.SetActive(true);
		return *made.Find<T>();
	}

	Player player{ { .account = Account::Seasoned() } };
	GameInfo& info = player.Info();
	Object* host = nullptr;
};

TEST_F(SharedWidgets, ALongPressWorksWhileTheGameIsPaused)
{
	const BattleUnitSkillParameter skill(eBattleAction::Skill_2, UnitSkillData(info, 102, 0, 1));
	Place<UIActionBtnUnit>("Widget/ActionBtn", { -540, 0 }).InitSlot(&skill, false, false);
	// With the time scale at zero, scaled time stands still, so the length of the press has to be
	// measured in real time for the popup to come.
	player.GetWorld().SetTimeScale(0);
	player.Hold("ActionBtn", 1.3f);
	player.WaitFor<UISkillDetailPopup>();
}

TEST_F(SharedWidgets, TheWeaknessTooltipStaysUntilATapOutsideIt)
{
	Fighter boss(info.BattleConfig);
	boss.WeakBuffList = { eBuffType::Stun, eBuffType::Poison };
	boss.WeakNessPoint = 12.5f;
	Place<UIWeakDebuffToolTipUnit>("Widget/WeakDebuffToolTip").Show(boss);
	player.Wait(0.1f);
	EXPECT_TRUE(player.SeesText("12.5"));
	// A tap inside the tooltip opens the explanation, and the next one closes that popup. Both
	// must leave the tooltip open; the tap near the corner of the screen is the first that may
	// close it.
	player.Tap("kWeakDebuffSlotList");
	player.WaitFor<UIBuffInfoPopup>();
	player.Tap("BuffInfoPopup/CloseBtn");
	player.WaitUntilGone<UIBuffInfoPopup>();
	EXPECT_TRUE(player.Sees("WeakDebuffToolTip"));
	player.TapAt({ 0.02f, 0.02f });
	EXPECT_FALSE(player.Sees("WeakDebuffToolTip"));
}

TEST_F(SharedWidgets, ANewPowerNoticeGetsItsWholeTime)
{
	const float duration = info.GameConfig.MessageToastDuration;
	UIStatsChangeUnit& notice = Place<UIStatsChangeUnit>("Widget/StatsChange");
	notice.SetUnit(900, 1200);
	player.Wait(duration * 0.7f);
	// The second notice starts at 0.7 of the duration. At 1.4 the first one's time would be over,
	// but the second has had only 0.7 and must still show. At 1.9 it has had 1.2 and must be gone.
	notice.SetUnit(1200, 1000);
	player.Wait(duration * 0.7f);
	EXPECT_EQ(player.Read("kUpDownLabelUnit/kLabel"), "1,000");
	player.Wait(duration * 0.5f);
	EXPECT_FALSE(player.Sees("StatsChange"));
}

TEST(Toasts, LeaveTheLobbysButtonsFree)
{
	Player player({ .account = Account::Seasoned(), .scene = "Lobby" });
	const UIEvents& events = player.GetWorld().Get<UIEvents>();
	player.Open<UIAPChargePopup>().CloseUI();
	ShowToast(Text("UnLock_OpenCond_Lock"));
	player.Wait(0.5f);
	const Rect bar = events.PixelsOf(*player.WaitFor("MessageToastPopup/Bar").Find<Widget>());
	for (const Button* button : player.GetWorld().FindAll<Button>())
	{
		// A button fails when it is both visible and under the toast's bar; hidden ones may
		// overlap it.
		const Widget& widget = *button->Owner().Find<Widget>();
		EXPECT_FALSE(IsSeen(widget) && bar.Overlaps(events.PixelsOf(widget))) << button->Owner().Path();
	}
}

/// A missing text, sprite or texture is a logged error, which fails the test.
TEST_F(SharedWidgets, EverySkillAndSetOfTheSampleCanBeExplained)
{
	UISkillInfoUnit& panel = Place<UISkillInfoUnit>("Widget/SkillInfo", { -340, 200 });
	UISkillDetailPopup& popup = player.Open<UISkillDetailPopup>(
		[this](UISkillDetailPopup& opened) { opened.SetData(UnitSkillData(info, 102, 0, 1), true); });
	for (const UnitSkillRow& row : info.GameTable->UnitSkills)
	{
		// Adds the row's ID to a failure, which would otherwise not tell which skill of the loop
		// caused it.
		SCOPED_TRACE(row.ID);
		const UnitSkillData skill(info, row.ID, 0, 1);
		panel.SetSkill(skill);
		popup.SetData(skill, true);
		popup.Renewal();
	}
	// The detail popup was opened over the host, so it has to go before the widgets placed there
	// are looked at and tapped beside.
	player.PressBack();
	player.WaitUntilGone<UISkillDetailPopup>();

	UISetArtifactToolTipUnit& tooltip = Place<UISetArtifactToolTipUnit>("Widget/SetArtifactToolTip", { 200, 320 });
	for (const ArtifactsSetRow& set : info.GameTable->ArtifactsSets)
	{
		// Two sets are shown at once, so the tooltip is also tried with more than one entry. In
		// the round for Life itself, the same set stands there twice.
		const eArtifactSetType sets[] = { eArtifactSetType::Life, static_cast<eArtifactSetType>(set.ID) };
		tooltip.Show(sets);
		EXPECT_TRUE(player.SeesText(Text(set.Name)));
	}
	Place<UITicketUnit>("Widget/Ticket", { -540, -100 }).InitTicketUnit(eTICKETTYPE::AP, 1500, true);
	Place<UIAttributeLevelUpBtnUnit>("Widget/AttributeLevelUpBtn", { -540, -220 }).SetUnit(eUnitAttributeType::Agility, false);
	Place<UIAccountOptionUnit>("Widget/AccountOption", { -540, -30 })
		.ShowOptionValue(eAccountOptionType::AOUp_Stage_Gold, 0, true);
	player.Wait(0.1f);
	EXPECT_EQ(player.Read("Ticket/kTextLabel"), "1,500");
	player.TakePicture("shared-widgets");
	player.TapAt({ 0.98f, 0.02f });
	EXPECT_FALSE(player.Sees("SetArtifactToolTip"));
}
