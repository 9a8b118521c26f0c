/// A Player in the lobby, with what the tests of artifacts, research and the book share.
#pragma once

#include "engine/render/Renderer.h"
#include "game/base/Formats.h"
#include "game/localserver/NetLocalSvr.h"
#include "game/rules/Goods.h"
#include "game/screens/Widgets.h"
#include "game/state/GameInfo.h"
#include "tests/support/game/Player.h"
#include "tests/support/game/Sight.h"

#include <gtest/gtest.h>

// Tests change the account through the local server and read the outcome through Info() or the
// labels. Those that walk in from the lobby's buttons must ask for the "Lobby" scene, as the
// default is "Blank".
class Coach : public Player
{
public:
	static Account Rich() { return Account().Level(24).Goods(eGOODSTYPE::GOLD, 5'000'000).Goods(eGOODSTYPE::CASH, 1'000); }

	explicit Coach(Account account = Rich(), std::string scene = "Blank")
		: Player({ .account = std::move(account), .scene = std::move(scene) })
	{
	}

	static Ledger& Books() { return NetLocalSvr::Instance().GetLedger(); }

	/// Rows 101 to 106 are the six parts of a set that needs two.
	ArtifactRef Give(int tableId, int grade = 3)
	{
		return Info().GetArtifactData(Books().AddArtifactData(tableId, grade, 3).ArtifactUID);
	}
	UnitRef Recruit(int tableId) { return Info().GetUnitData(Books().AddUnit(tableId, 1)); }
	void Dress(const UnitRef& unit, const ArtifactRef& artifact)
	{
		NetLocalSvr::Instance().Proc_ReqArtifactEquip(unit->UnitUID, artifact->ArtifactUID);
	}

	int64_t Gold() { return GetHaveCount(Info(), eREWARDTYPE::GOODS, static_cast<int>(eGOODSTYPE::GOLD)); }
	int64_t Items(int tableId) { return GetHaveCount(Info(), eREWARDTYPE::ITEM, tableId); }

	/// The digits and the sign of a label.
	int64_t ReadNumber(std::string_view path)
	{
		// Separators and words drop out, so "1,500 G" gives 1500, but "5/30" would give 530. A
		// lone "-" counts as 0; a label with no digit and no sign makes stoll throw.
		std::string text = Read(path);
		std::erase_if(text, [](char letter) { return letter != '-' && (letter < '0' || letter > '9'); });
		return text == "-" ? 0 : std::stoll(text);
	}

	void WaitForScreen(eScreen screen)
	{
		WaitUntil([screen] { return FManager::Find() && FManager::Instance().IsActiveUI(screen); }, EnumText(screen));
		Settle();
	}

	void CloseRewards()
	{
		WaitForScreen(eScreen::RewardGetPopup);
		Wait(1.2f);
		Back();
	}

	void DoubleTap(std::string_view path)
	{
		constexpr float kBetween = 0.25f;
		// Aimed once and kept as a share of the screen, so the second tap lands on the same spot
		// even if the first one moved or closed the target.
		const Vec2 place = AimAt(*TargetOf(WaitFor(path))) / GetWorld().Get<Renderer>().ScreenSize();
		Settle();
		TapAt(place);
		Wait(kBetween);
		TapAt(place);
		Wait(1);
	}

	void Back()
	{
		// Settling on both sides keeps the press from hitting a screen in motion and lets the next
		// check see the result.
		Settle();
		PressBack();
		Settle();
	}
};
