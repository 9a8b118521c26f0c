// What several tutorials do: press an entry of the menu, go home, buy the first summon.
#include "game/ui/tutorial/TutorialScript.h"

#include "engine/device/Input.h"
#include "engine/widget/Button.h"
#include "engine/widget/UIEvents.h"
#include "game/base/Application.h"
#include "game/requests/StoreRequests.h"
#include "game/rules/SummonRules.h"
#include "game/screens/CommonUIManager.h"
#include "game/ui/lobby/edit/UILobbyEditPopup.h"
#include "game/ui/lobby/main/UIMainPopup.h"
#include "game/ui/stages/UIBattleModePopup.h"

using Row = const TutorialRow&;

// The main screen is looked up when the step runs, not when the table is built, and TutorialLost
// is thrown if it isn't open then.
StepScript::Work PressMenu(eScreen screen)
{
	return [screen](Row) { TutorialScreen<UIMainPopup>().OnClick_Menu(screen); };
}

StepScript::Work PressMode(eBattleModeType mode)
{
	return [mode](Row) { TutorialScreen<UIBattleModePopup>().OnClick_TutorialModeBtn(mode); };
}

// Reads the pointer where it is now, so call it straight after the tap. A tap on the guide's text
// counts as no hit, so it can't press a button lying beneath the words.
bool PressTapped()
{
	World& world = World::Current();
	const Vec2 place = world.Get<Input>().PointerPosition();
	const Object* hit = CommonUIManager::Instance().IsOnTutorialText(place) ? nullptr : world.Get<UIEvents>().ObjectAt(place);
	Button* button = hit ? hit->Find<Button>() : nullptr;
	if (!button || !button->IsEnabled())
		return false;
	button->click.Run(*button);
	return true;
}

const StageRow* FindFirstCampaignStage(const GameInfo& info)
{
	return info.GameTable->FindStage(eBattleType::QUEST_CAMPAIGN, 1, 1);
}

// A missing product and a missing sales record both give false.
bool HasBoughtTutorialGacha(const GameInfo& info)
{
	const StoreRow* product = FindTutorialGachaStore(info);
	const StoreData* sales = product ? info.StoreList.Look(product->ID) : nullptr;
	return sales && sales->TypeVal > 0;
}

static TaskOf<bool> AskToTryAgain()
{
	co_await WaitTutorial_Messages();
	const Answer<bool> answer;
	CommonUIManager::Instance().ShowSystemYesNo(
		Text("NoticeTitle"), Text("Tutorial_GachaRefused"), [answer] { answer.Set(true); }, [answer] { answer.Set(false); });
	co_return co_await answer;
}

// Returns normally after a purchase, after the player declines, and when there is no product, so a
// caller that needs the outcome must ask HasBoughtTutorialGacha.
Task BuyTutorialGacha()
{
	const GameInfo& info = GameInfo::Instance();
	const StoreRow* product = FindTutorialGachaStore(info);
	// Copied once before the loop, so each retry sends the same units.
	std::vector<int> picks;
	for (const RewardData& result : info.PortalResultData.RewardList)
		picks.push_back(static_cast<int>(result.UID));
	for (bool isWanted = product != nullptr; isWanted;)
	{
		std::shared_ptr<void> block = CommonUIManager::Instance().HoldBlock();
		const Reply bought = co_await Send_ReqStorePurchase(*product, 1, picks);
		// Lifted before the question below, which needs the player's input.
		block.reset();
		if (bought)
			break;
		isWanted = co_await AskToTryAgain();
	}
	GameInfo::Notes().RewardList.clear(); // no popup is waiting for these
}
