/*
 * Builds picture addresses from rows of the game and client tables, gathers them in one set and
 * then loads each through the UI kit. Addresses that must belong to one row are checked for
 * emptiness and repetition on their way into the set; those that rows may share are merely
 * gathered. Names of sprites take another path: they are made from numbers and looked up in the
 * "Theme" atlas. The tables come from a Player started with a fresh Account.
 */
#include "engine/widget/SpriteAtlas.h"
#include "engine/widget/UIKit.h"
#include "game/rules/Artifacts.h"
#include "game/rules/Pictures.h"
#include "game/rules/School.h"
#include "game/rules/StageNames.h"
#include "tests/support/game/Player.h"

#include <gtest/gtest.h>

#include <set>

/// What is missing is a logged error that names it.
TEST(Pictures, TheRulesFindOneForEveryRow)
{
	Player player({ .account = Account() });
	const GameInfo& info = player.Info();
	const GameTable& game = *info.GameTable;
	const GameClientTable& client = *info.GameClientTable;
	UIKit& kit = player.GetWorld().Get<UIKit>();

	std::set<std::string> addresses;
	// Returns false for an empty address and for one that is already in the set. The && keeps an
	// empty address from being inserted, so a row without a picture does not reach LoadPicture.
	// The loops over shared pictures ignore the result.
	const auto shared = [&](const std::string& address) { return !address.empty() && addresses.insert(address).second; };
	// Fails when the address is in the set already, whichever table put it there. The loops that
	// call this therefore have to run before those that call shared alone: were the recipes
	// gathered before the artifacts, an artifact's icon would be reported as used twice.
	const auto own = [&](const std::string& address) {
		EXPECT_TRUE(shared(address)) << "'" << address << "' is empty or used twice";
	};
	std::set<std::string> enemies; // some are others, better fed
	// A unit with a BookIdx above 0 is checked in any case, another one only if its Icon is new
	// among its kind. The || stops early for the former, so their icons do not enter enemies.
	for (const UnitRow& unit : game.Units)
		if (unit.BookIdx > 0 || enemies.insert(std::string(unit.Icon)).second)
			for (const std::string& address : { GetUnitIconTexture(&unit), GetUnitPortalPieceTexture(&unit),
					 GetUnitPortalSummonResultTexture(&unit), GetUnitPieceIconTexture(unit.Icon),
					 GetUnitSetIconTexture(unit.Icon), GetUnitFullTexture(unit.Icon), GetBattleUnitIconTexture(unit.Icon) })
				own(address);
	// Rows count as the same guardian by Model, while GetBattleUnitIconTexture is given the Icon,
	// so two models with one Icon fail here.
	std::set<std::string> guardians; // some stand in two rows, stronger in one
	for (const BossRow& boss : game.Bosss)
		if (guardians.insert(std::string(boss.Model)).second)
			for (const std::string& address : { GetBossIconTexture(&boss), GetBattleUnitIconTexture(boss.Icon) })
				own(address);
	for (const UnitWeaponRow& weapon : game.UnitWeapons)
		for (const TableText& name : { weapon.Icon, weapon.LargeIcon, weapon.LongIcon })
			own(GetWeaponTexture(name));
	for (const auto& item : game.ItemTbLs)
		own(GetItemIconTexture(item.Icon));
	for (const auto& artifact : game.Artifactss)
		own(GetArtifactsIconTexture(artifact.Icon));
	for (const auto& theme : client.LobbyThemes)
		own(GetLobbyThemaBGTexture(theme.Icon));
	for (const auto& episode : client.StageEpisodes)
		for (const TableText& name : { episode.Img, episode.BlurImg })
			own(GetChapterTexture(name));

	// Of these, several rows are one thing: a skill in two forms, a chapter in two difficulties.
	for (const auto& skill : game.UnitSkills)
		shared(GetSkillIconTexture(skill.Icon));
	for (const auto& recipe : game.ArtifactsCreates)
		shared(GetArtifactsIconTexture(recipe.Icon));
	// These addresses come from the same function as those of the episodes above; one that is
	// already in the set is simply not added again.
	for (const auto& chapter : client.StageChapters)
		shared(GetChapterTexture(chapter.Img));
	for (const auto& product : game.Stores)
		shared(GetStoreTexture(product.Icon));
	for (const auto& pass : game.Passs)
		shared(GetPassTexture(pass.BGimg));
	for (const auto& day : game.LoginRewards)
		shared(GetLoginRewardTexture(info, day.BGimg, false));
	for (const auto& option : game.AccountOptions)
		shared(GetAccountBuffIconTexture(&option));
	// The Image of a mark names a unit's icon if its group is UNIT and a frame otherwise, so the
	// group decides which function may read it.
	for (const auto& mark : game.UserMarks)
		shared(mark.GroupID == eREWARDTYPE::UNIT ? GetUnitIconTexture(mark.Image.View()) : GetUserFrameTexture(mark.Image));
	for (const auto& stage : game.Stages)
		shared(GetStageBGTexture(stage));
	for (const auto& banner : client.Banners)
		for (const eBannerResType place :
			{ eBannerResType::Lobby_L, eBannerResType::Lobby_S, eBannerResType::Store_L, eBannerResType::Store_S })
			if (banner.StoreID != 0 || banner.AcquisitionID != 0 || place == eBannerResType::Store_L) // or another game's: one
				shared(GetBannerTexture(info, banner, place, false));
	for (const std::string& address : addresses)
		kit.LoadPicture(address);

	const SpriteAtlas& atlas = *kit.FindAtlas("Theme");
	// Tries each number from first to last, both included, so 0 to 4 makes five look-ups. Kind and
	// Name are deduced from the function passed in, which lets one lambda serve many enums. An
	// empty name passes: the value then has no sprite.
	const auto sprites = [&]<class Kind, class Name>(Name (*nameOf)(Kind), int first, int last) {
		for (int kind = first; kind <= last; ++kind)
		{
			const std::string name(nameOf(static_cast<Kind>(kind)));
			EXPECT_TRUE(name.empty() || atlas.Find(name)) << name;
		}
	};
	// The ranges are written out by hand, so a value added at the end of an enum is not tried
	// until its range here grows.
	sprites(GetGoodsIconName, 0, 4);
	sprites(GetTicketIconName, 1, 7);
	sprites(GetSchoolRwdIconName, 1, 2);
	sprites(GetAttributeOptSlotSprName, 0, 7);
	sprites(GetDepartmentOptSlotSprName, 0, 5);
	sprites(GetDispositionOptTypeSprName, 0, 2);
	sprites(GetUnitClassTypeSprName, 1, 3);
	sprites(GetBookUnitClassTypeSprName, 1, 3);
	sprites(GetIcoDispositionSprName, 1, 7);
	sprites(GetCorePartsSprName, 1, 8);
	sprites(GetArtifactDefaultSprName, 1, 8);
	sprites(GetChallengeIcon, 1, 9);
	// A loop over a braced list needs elements of one type, so functions stand together here only
	// if parameter and result types agree.
	for (const auto nameOf : { GetUnitAttributeTypeSprName, GetUnitAttributeTypeSprName2, GetAttributeTypeSprName_Large,
			 GetAttributeGaugeSprName, GetUnitAttributeTypeSprName_Slot })
		sprites(nameOf, 1, 4);
	for (const auto nameOf : { GetUnitDispositionSprName, GetUnitDispositionSprName_Slot, GetUnitDispositionSprName_ItemSlot })
		sprites(nameOf, 0, 7);
	// One sprite for each row of TacticsRewards: with 5 rows, both functions are tried with 1 to
	// 5.
	for (const auto nameOf : { GetTacticsRankBSpr, GetTacticsRankSSpr })
		sprites(nameOf, 1, static_cast<int>(game.TacticsRewards.size()));
	// First and last are the same ID, so gaps between the IDs of sets do no harm.
	for (const auto& set : game.ArtifactsSets)
		sprites(GetArtifactSetTypeSprName, static_cast<int>(set.ID), static_cast<int>(set.ID));
}
