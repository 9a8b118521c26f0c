/*
 * Checks the names, amounts and picture paths that rewards, schools, units and banners are shown
 * with. Most names are found by building a key out of an enum or a table row and looking it up in
 * the texts, so each test adds just the texts and rows it needs. Things without a row or a text
 * give an empty string instead of an error. Pictures are mostly built without the game; only those
 * with words in them ask info for the language.
 */
#include "TestGame.h"
#include "game/rules/Names.h"
#include "game/rules/Pictures.h"

using Names = TestGame;

TEST_F(Names, OfRewards)
{
	// A number without an enumerator goes into the key as it is, hence GOODSTYPE_77.
	texts.Add({ { "GOODSTYPE_GOLD", "Gold" }, { "GOODSTYPE_77", "?" }, { "TICKETTYPE_AP", "AP" },
		{ "SCHOOLRWDTYPE_SCHOOL_EXP", "School points" }, { "Artifact_Helmet", "Helmet" },
		{ "AOUp_Stage_Gold_3_Name", "Rich stages" }, { "Ada", "Lady Ada" }, { "PortalFragment_Name", "Piece of {0}" } });
	tables->Units.Add({ .ID = 101, .Name = "Ada" });
	tables->PortalFragments.Add({ .ID = 7, .TargetUnitID = 101 });
	// The unit this piece belongs to does not exist, so the whole name stays empty rather than
	// reading "Piece of " with nothing behind it.
	tables->PortalFragments.Add({ .ID = 8, .TargetUnitID = 999 });
	tables->Artifactss.Add({ .ID = 201, .Parts = eArtifactType::Helmet });
	// The condition is part of the key, AOUp_Stage_Gold_3_Name, so one type can have several
	// names.
	tables->AccountOptions.Add({ .ID = 1, .Type = "AOUp_Stage_Gold", .Condition = 3 });
	const struct
	{
		eREWARDTYPE type;
		int index;
		const char* name;
	} cases[] = {
		{ eREWARDTYPE::GOODS, 0, "Gold" },
		{ eREWARDTYPE::GOODS, 77, "?" },
		{ eREWARDTYPE::TICKET, 1, "AP" },
		{ eREWARDTYPE::SCHOOL, 1, "School points" },
		{ eREWARDTYPE::UNIT, 101, "Lady Ada" },
		{ eREWARDTYPE::UNIT, 102, "" },
		{ eREWARDTYPE::UNITFRAGMENT, 7, "Piece of Lady Ada" },
		{ eREWARDTYPE::UNITFRAGMENT, 8, "" },
		{ eREWARDTYPE::ARTIFACT, 201, "Helmet" },
		{ eREWARDTYPE::ACCOUNTOPTION, 1, "Rich stages" },
		{ eREWARDTYPE::PASS, 1, "" },
	};
	for (const auto& c : cases)
		EXPECT_EQ(GetRewardName(info, c.type, c.index), c.name) << EnumName(c.type) << " " << c.index;
}

TEST_F(Names, AmountsOnIcons)
{
	texts.Add({ { "AO_IconCount", "x{0}" }, { "Day", "d" } });
	tables->Monthlys.Add({ .ID = 1, .ApplyDay = 28 });
	const struct
	{
		eREWARDTYPE type;
		// For a monthly pass a value of 0 means that its days are shown, 28 from the row, while
		// any count is shown as a count. A pass without a row shows nothing.
		int index, value;
		const char* text;
	} cases[] = {
		{ eREWARDTYPE::GOODS, 0, 12345, "12,345" },
		{ eREWARDTYPE::UNIT, 101, 1, "" },
		{ eREWARDTYPE::ACCOUNTOPTION, 1, 2, "x2" },
		{ eREWARDTYPE::ACCOUNTOPTION, 1, 0, "" },
		{ eREWARDTYPE::MONTHLY, 1, 1, "x1" },
		{ eREWARDTYPE::MONTHLY, 1, 0, "28d" },
		{ eREWARDTYPE::MONTHLY, 2, 0, "" },
	};
	for (const auto& c : cases)
		EXPECT_EQ(GetRewardCntStrByType(info, c.type, c.index, c.value), c.text) << EnumName(c.type) << " " << c.value;
}

TEST_F(Names, OfSchoolsAndUnits)
{
	texts.Add({ { "School_PhysicalTitle", "Gym" }, { "School_StatePublicInv", "By invitation" },
		{ "School_ClassPresident", "President" }, { "RelationGaugeCharge_Normal", "steady" },
		{ "RelationGaugeCharge_Slow", "slow" }, { "RelationGaugeCharge_Fast", "fast" }, { "Disposition_Survival", "Survival" },
		{ "Class_DEF", "Guard" }, { "Book_MaxLevel_TypeStatus", "All of class {0}" } });
	EXPECT_EQ(GetDepartmentSlotName(info, eDepartmentType::Physical), "Gym");
	EXPECT_EQ(GetSchoolJoinCondiName(info, eJoinCondiType::Invite), "By invitation");
	// 3 is not among the known conditions, so no text is found. The next line calls the overload
	// for ranks in a school.
	EXPECT_EQ(GetSchoolJoinCondiName(info, static_cast<eJoinCondiType>(3)), "");
	EXPECT_EQ(GetSchoolJoinCondiName(info, eSchoolMemberType::President), "President");
	// 1 is the normal speed, and only that exact value counts as steady here.
	EXPECT_EQ(GetRelationChargeDesc(info, { .ChargeSPD = 0.5f }), "slow");
	EXPECT_EQ(GetRelationChargeDesc(info, { .ChargeSPD = 1 }), "steady");
	EXPECT_EQ(GetRelationChargeDesc(info, { .ChargeSPD = 1.5f }), "fast");
	EXPECT_EQ(GetDispositionOptTypeName(info, eDispositionOptSlot::Survival), "Survival");
	// Two texts are put together: the name of the class fills the place in the sentence.
	EXPECT_EQ(GetBookUnitClassName(info, eClassType::Class_DEF), "All of class Guard");

	tables->UserMarks.Add({ .ID = 3, .GroupID = eREWARDTYPE::UNIT, .BookIdx = 1 });
	tables->UserMarks.Add({ .ID = 4, .GroupID = eREWARDTYPE::UNIT });
	// An index other than 0 is the mark itself and needs no row, as with 15. For 0 the mark of
	// that kind without a BookIdx is taken, which is 4 and not 3, and 0 comes back if the kind has
	// none.
	EXPECT_EQ(GetUserMarkID(info, eREWARDTYPE::UNIT, 15), 15);
	EXPECT_EQ(GetUserMarkID(info, eREWARDTYPE::UNIT, 0), 4);
	EXPECT_EQ(GetUserMarkID(info, eREWARDTYPE::USERMARK, 0), 0);
}

TEST_F(Names, OfPictures)
{
	const UnitRow ada{ .Icon = "Ada" };
	const BossRow dragon{ .Icon = "Dragon" };
	const AccountOptionRow tickets{ .Type = "AOUp_TicketDaily_MaxCnt", .Condition = 3 },
		gold{ .Type = "AOUp_Stage_Gold", .Condition = 3 };
	// The pairs hold views, so these names must outlive the call that returns them. The composed
	// paths further down are kept as strings instead.
	const std::pair<std::string_view, std::string_view> names[] = {
		{ GetGoodsIconName(eGOODSTYPE::TCOIN), "Goods_TCash" },
		{ GetGoodsIconName(eGOODSTYPE::NONE), "" },
		{ GetTicketIconName(eTICKETTYPE::AP), "Goods_Ticket" },
		{ GetTicketIconName(eTICKETTYPE::ARENA_TOWER), "" },
		{ GetTicketIconName(eTICKETTYPE::AUTO_BATTLE), "Goods_AutoBattle" },
		{ GetTicketIconName(eTICKETTYPE::COUNT), "" },
		{ GetSchoolRwdIconName(eSCHOOLRWDTYPE::SCHOOL_GOODS), "ico_AcademyCommunityPoint" },
		{ GetDispositionOptTypeSprName(eDispositionOptSlot::NONE), "" },
		{ GetUnitClassTypeSprName(eClassType::Class_SPT), "UnitProperty_3" },
	};
	for (const auto& [name, expected] : names)
		EXPECT_EQ(name, expected);
	// Empty input and a null row give an empty path, not a folder without a file; the cast only
	// gives the null its type. An item's icon already carries its ending, while the others get
	// ".png" added. Of the two options, only the one for tickets puts its condition into the file
	// name, and the one for gold gets 0 there.
	const std::pair<std::string, const char*> made[] = {
		{ GetUnitDispositionSprName(0), "UnitDisPosition_All" },
		{ GetUnitDispositionSprName_Slot(3), "Slot_UnitDisPosition_3_s" },
		{ GetAttributeTypeSprName_Large(2), "ico_UnitTypeLarge_2Sel" },
		{ GetStoreTexture("Gems"), "Icon/Store/Gems.png" },
		{ GetStoreTexture(""), "" },
		{ GetItemIconTexture("Seed.png"), "Icon/Item/Seed.png" },
		{ GetUnitIconTexture(&ada), "Icon/Char/MainSlot/Ada.png" },
		{ GetUnitPortalPieceTexture(&ada), "Icon/Char/ListSlot/Ada.png" },
		{ GetUnitIconTexture(static_cast<const UnitRow*>(nullptr)), "" },
		{ GetBossIconTexture(&dragon), "Icon/Char/MainSlot/Dragon.png" },
		{ GetAccountBuffIconTexture(&tickets), "Icon/AccountBuffDebuff/AOUp_TicketDaily_MaxCnt_3.png" },
		{ GetAccountBuffIconTexture(&gold), "Icon/AccountBuffDebuff/AOUp_Stage_Gold_0.png" },
		{ GetBattleModeBGTexture(eBattleType::QUEST_CHAL_DUN), "UI/BackGround/BGUnit_BattleMode_02B.png" },
		{ GetBattleModeBGTexture(eBattleType::QUEST_PREVIEW), "" },
	};
	for (const auto& [name, expected] : made)
		EXPECT_EQ(name, expected);
	EXPECT_EQ(GetHexColor("FF0000"), (Color{ 1, 0, 0, 1 }));
	// Only six hex digits without a sign in front are read; all else becomes white. The last two
	// have six characters as well, so the length alone is not enough.
	for (const char* wrong : { "FF0000FF", "FF00", "red...", "#FF000" })
		EXPECT_EQ(GetHexColor(wrong), (Color{ 1, 1, 1, 1 })) << wrong;
}

TEST_F(Names, OfPicturesWithWords)
{
	// Even without any texts this switches the language, which the paths below show as _JPN.
	texts.Add({}, eLANGUAGE::JPN);
	using enum eBannerResType;
	const BannerRow popup{ .Type = eBannerType::Lobby_Popup, .BGimg = "Spring" },
		rolling{ .Type = eBannerType::Lobby_Rolling, .BGimg = "Spring" },
		store{ .Type = eBannerType::Store_RankUp, .StoreID = 7 }, odd{ .Type = static_cast<eBannerType>(3) };
	EXPECT_EQ(GetBannerTexture(info, popup, Store_L, true), "Temp/L/Spring_JPN.png");
	// The rolling banner comes from the folder S although a large one is asked for. The last
	// argument decides whether the language is added.
	EXPECT_EQ(GetBannerTexture(info, rolling, Store_L, false), "Temp/S/Spring.png");
	// Banners of the store have no BGimg here; their file is named after the place, the size and
	// StoreID.
	EXPECT_EQ(GetBannerTexture(info, store, Lobby_L, false), "Temp/L/BN_Lo_L_7.png");
	EXPECT_EQ(GetBannerTexture(info, store, Store_S, true), "Temp/S/BN_St_S_7_JPN.png");
	// A type that is none of the known ones gives no path at all.
	EXPECT_EQ(GetBannerTexture(info, odd, Store_S, true), "");
	EXPECT_EQ(GetLoginRewardTexture(info, "Guerrilla", true), "Icon/LoginReward/Guerrilla_JPN.png");
}
