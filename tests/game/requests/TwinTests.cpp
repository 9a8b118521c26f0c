// What the server inside the program does to an account, beside what the answer of a real server would do to its twin.
#include "game/protocol/AccountRecords.h"
#include "game/protocol/GlobalMessages.h"
#include "game/protocol/LobbyMessages.h"
#include "game/protocol/ProductMessages.h"
#include "game/protocol/RewardRecords.h"
#include "game/protocol/ShopRecords.h"
#include "game/protocol/UnitRecords.h"
#include "game/rules/Artifacts.h"
#include "game/rules/ByIndex.h"
#include "game/rules/Levels.h"
#include "game/rules/Portal.h"
#include "game/rules/UnitValues.h"
#include "game/state/BookData.h"
#include "game/state/SelectionData.h"
#include "tests/support/model/OfflineTest.h"

namespace
{
constexpr int kGold = static_cast<int>(eGOODSTYPE::GOLD);
constexpr int kNote = 101001, kGem = 107001, kRareGem = 107010, kMedal = 116001, kInvitation = 117002, kLevel = 3,
			  kOffer = 203001;
constexpr int kNewcomer = 13, kOldFriend = 1;

// An account prepared the same way each time, so that two of them can take different ways to the
// same deed and be compared. It is a test fixture used as a plain object.
struct Twin : OfflineTest
{
	int64_t hero = 0; // a pupil of the highest grade
	int64_t core = 0;

	Twin()
	{
		GameInfo& info = Info();
		// Enough of each material, and of gold below, for the deeds to be affordable.
		for (const int item : { kNote, kGem, kRareGem })
			Stock().AddItem(item, 500);
		Stock().SetGoods(eGOODSTYPE::GOLD, 900'000);
		hero = Stock().AddUnit(kOldFriend, 5);
		info.UnitList.Look(hero)->Grade = info.GameConfig.UnitMaxGrade;
		core = Stock().AddArtifactData(Tables().Artifactss[0].ID, 3, 3).ArtifactUID;
		// The additions above may leave marks of their own. Without this, marks made by the
		// preparation could hide whether a deed sets them.
		for (auto* marks : { &info.NewUnitList, &info.NewCoreList, &info.NewItemList, &info.NewBookUnitList,
				 &info.NewBookWeaponList, &info.NewBookUserMarkList, &info.NewBookUserMarkCharList })
			marks->clear();
		info.RewardList = { RewardData(eREWARDTYPE::GOODS, kGold, 7) }; // left from before; whatever gives something replaces it
	}

	UnitData& Hero() { return *Info().UnitList.Look(hero); }
	/// A pupil who has learnt nothing yet.
	UnitData& Learner() { return *Info().UnitList[0]; }

	/// All that a screen could show. What missions count is left out: a server tells it in a message of its own.
	std::string Describe()
	{
		std::istringstream account(DescribeAccount(Info()));
		std::string text;
		// Mail is left out because the offline way to a gift first puts a mail into the account,
		// and the online way does not.
		for (std::string line; std::getline(account, line);)
			if (!line.starts_with("mission") && !line.starts_with("mail") && !line.starts_with("pass"))
				text += line + "\n";
		const GameInfo& info = Info();
		const std::pair<const char*, const std::vector<int64_t>&> lists[] = { { "new cores", info.NewCoreList },
			{ "new items", info.NewItemList }, { "new in the book", info.NewBookUnitList },
			{ "new weapons", info.NewBookWeaponList }, { "new portraits", info.NewBookUserMarkCharList } };
		for (const auto& [name, marks] : lists)
			for (const int64_t mark : marks)
				text += std::string(name) + " " + std::to_string(mark) + "\n";
		// The rewards are listed in their order, so the two ways must agree in that as well.
		for (const RewardData& reward : info.RewardList)
			text += "reward " + reward.SaveToString() + "\n";
		for (const int level : { 0, 1 })
			text +=
				"research " + std::to_string(info.GetAttrLevel(eUnitAttributeType::Destruction, eAttributeOptSlot(level))) + "\n";
		return text;
	}

private:
	// googletest declares TestBody as pure virtual. Without a body here, Twin could not be made as
	// a local object.
	void TestBody() override {}
};

/// The records of a real server, which knows the account's amounts, the tables and what was asked for.
struct Answering
{
	// Refers to the live account, so amounts are read at the moment a method is called. An answer
	// has to be complete before it is handed to a Recv function, which changes those amounts.
	GameInfo& info;
	// Each outer list starts with one empty entry, because the methods below write into entry 0.
	PktMsgProductPack pack{ .log_ = { {} }, .pack_ = { {} }, .totalGoods_ = { {} } };

	Answering& Gold(int amount)
	{
		// The log holds the gain and the totals hold what the account has afterwards. Left
		// subtracts, so the gain goes in with its sign turned: 900000 and a gain of 500 give
		// 900500.
		pack.log_[0].goods_.push_back({ amount, kGold });
		pack.totalGoods_[0].goods_ = Left(-amount);
		return *this;
	}
	Answering& Item(int id, int count)
	{
		// The pack wants the count after the gift and the log the gift itself. With 500 in the bag
		// and 2 more, they are 502 and 2.
		const int held = static_cast<int>(GetHaveCount(info, eREWARDTYPE::ITEM, id)) + count;
		pack.log_[0].item_.infos_.push_back({ .tid_ = static_cast<uint32_t>(id), .addCnt_ = static_cast<uint16_t>(count) });
		pack.pack_[0].items_.infos_.push_back({ static_cast<uint32_t>(id), static_cast<uint16_t>(held) });
		return *this;
	}
	Answering& Unit(int id, int64_t uid)
	{
		// A new unit made from the tables, used here for the grade that it starts with.
		const UnitData fresh(info, id);
		PktMsgUnit::Piece& unit = pack.pack_[0].units_.infos_.emplace_back();
		unit.uid_ = static_cast<uint64_t>(uid);
		unit.tid_ = static_cast<uint32_t>(id);
		unit.expLv_.lv_ = 1;
		unit.grade_ = static_cast<uint8_t>(fresh.Grade);
		unit.sklLVs_ = 0x01010101;
		const BookRow* entry =
			info.GameTable->FindBook([id](const BookRow& row) { return row.GroupID == eREWARDTYPE::UNIT && row.TableID == id; });
		// A server reports an album entry just for a pupil that the album lacks. This is what sets
		// the deeds with kNewcomer and kOldFriend apart.
		if (!info.CheckBook(eREWARDTYPE::UNIT, id))
			pack.log_[0].book_.push_back(
				{ static_cast<uint32_t>(id), static_cast<uint16_t>(entry->Idx), static_cast<uint8_t>(eREWARDTYPE::UNIT) });
		return *this;
	}
	Answering& Weapon(int id)
	{
		// A weapon appears in the answer as an album entry and nothing else; no item and no unit
		// goes into the pack.
		const BookRow* entry = info.GameTable->FindBook(
			[id](const BookRow& row) { return row.GroupID == eREWARDTYPE::UNITWEAPON && row.TableID == id; });
		pack.log_[0].book_.push_back(
			{ static_cast<uint32_t>(id), static_cast<uint16_t>(entry->Idx), static_cast<uint8_t>(eREWARDTYPE::UNITWEAPON) });
		return *this;
	}
	/// A price in any currency.
	PktMsgConsume Paid(const RewardData& price) const
	{
		// The answer names what is left and not just the price, for an item through Used and for
		// goods by the subtraction below.
		if (price.Type == eREWARDTYPE::ITEM)
			return { .items_ = Used({ { price.Index, price.Value } }) };
		const int64_t left = info.UserData.Goods[static_cast<size_t>(price.Index)] - price.Value;
		return { .goods_ = { .goods_ = { { { static_cast<int32_t>(left), static_cast<eGOODSTYPE>(price.Index) } } } } };
	}
	PktMsgGoods Left(int gold) const
	{
		return { .infos_ = { { static_cast<int32_t>(info.UserData.Goods[kGold] - gold), eGOODSTYPE::GOLD } } };
	}
	PktMsgDelCnt Used(std::vector<std::pair<int, int>> items) const
	{
		// Each entry holds the item, what is left and what was used: five of 500 notes give 495
		// and 5. Ids of 0 are the empty places of a recipe with fewer than four materials and are
		// passed over.
		PktMsgDelCnt used;
		for (const auto& [id, count] : items)
			if (id > 0)
				used.infos_.push_back({ static_cast<uint32_t>(id),
					static_cast<uint16_t>(GetHaveCount(info, eREWARDTYPE::ITEM, id) - count), static_cast<uint16_t>(count) });
		return used;
	}
};

/// The growth of one pupil by five notes, for 100 gold.
PktMsgUnitGrowAck Growth(Twin& twin, int evolution, uint64_t skills)
{
	const Answering server{ twin.Info() };
	PktMsgUnitGrowAck answer{ .sklLVs_ = skills, .evol_ = static_cast<uint8_t>(evolution) };
	answer.comGrow_.tgtUID_ = static_cast<uint64_t>(twin.hero);
	// Experience and level are sent back as they are, since neither awakening nor practice changes
	// them. LessonsFromNotes-like deeds have to overwrite them.
	answer.comGrow_.expLv_ = { static_cast<uint32_t>(twin.Hero().Exp), static_cast<uint8_t>(twin.Hero().Level) };
	answer.comGrow_.consume_.items_ = server.Used({ { kNote, 5 } });
	answer.comGrow_.consume_.goods_.goods_ = server.Left(100);
	return answer;
}

std::vector<MaterialSlotData> FiveNotes(const GameInfo& info)
{
	// Both ways use this same choice of notes: the local server takes them as payment, and the
	// online answer reckons the experience from them.
	MaterialSlotData notes(info.GetItemData(kNote));
	notes.SelCount = 5;
	return { notes };
}

/// The first weapon that puts a skill of its own in the place of one of the hero's.
int ReplacingWeapon(Twin& twin)
{
	// Depends on the skills that the hero has now, so it must be asked before the weapon is put
	// on. It gives 0 if no weapon fits.
	const UnitWeaponRow* weapon = twin.Tables().FindUnitWeapon([&](const UnitWeaponRow& row) {
		return std::ranges::count(twin.Hero().SKillList, row.SkillSlot, &UnitSkillData::OriginTableID) > 0;
	});
	return weapon ? weapon->ID : 0;
}

const UnitAttributeStatRow& ResearchStep(Twin& twin)
{
	// The row that leads from kLevel to the next level, here from 3 to 4. The tables must contain
	// it, since the result is dereferenced unchecked.
	return *twin.Tables().FindUnitAttributeStat([](const UnitAttributeStatRow& row) {
		return row.AttributeType == eUnitAttributeType::Destruction && static_cast<int>(row.GreatHallOptSlot) == 0 &&
			row.OptLevel == kLevel + 1;
	});
}

void Research(Twin& twin, int level)
{
	// Sets the level straight in the account, past the server and without any cost.
	AttributeLevelData& tree = twin.Info().AttributeLevelList.FindOrAdd(static_cast<int>(eUnitAttributeType::Destruction));
	tree.Type = static_cast<int>(eUnitAttributeType::Destruction);
	tree.LevelArr[0] = level;
}

/// The first weapon that has still to be made, and what it takes. The twin gets that.
std::pair<const UnitWeaponRow*, const ItemReqListRow*> FirstRecipe(Twin& twin)
{
	// The choice depends on the album, where a finished weapon is entered. Asked again after the
	// deed it would give another weapon, so both ways ask before it.
	for (const UnitWeaponRow& weapon : twin.Tables().UnitWeapons)
		if (const ItemReqListRow* recipe = twin.Tables().FindItemReqList(weapon.ItemReqID);
			recipe && recipe->CostType == eGOODSTYPE::GOLD && !twin.Info().CheckBook(eREWARDTYPE::UNITWEAPON, weapon.ID))
			return { &weapon, recipe };
	return {};
}

const SelectCostRow& NextRoom(Twin& twin)
{
	// The first row of the group above the present number of places. Once the deed has raised that
	// number, the same call would give the next row.
	return *twin.Tables().FindSelectCost([&twin](const SelectCostRow& row) {
		return row.Group == twin.Info().GameConfig.UnitSlotSelectGroup && row.Index > twin.Info().UserData.MaxUnitSlot;
	});
}

uint64_t GiftOf(Twin& twin, eREWARDTYPE type, int id)
{
	// The new mail is added at the end of the list, so the last one is the gift.
	twin.Stock().AddMailData(eMailType::Event, 0, type, id, 1);
	return twin.Info().MailList.Items().back()->MailUID;
}
} // namespace

TEST(Twins, OfflineAndOnlineLeaveTheSameAccount)
{
	// Each deed is told twice. `offline` lets the server inside the program carry it out and
	// returns its result; `online` hands a built answer to the function that receives it from a
	// real server. Both must leave the account looking the same.
	const struct
	{
		const char* name;
		std::function<int(Twin&)> offline;
		std::function<void(Twin&)> online;
	} deeds[] = {
		{ "a weapon that replaces a skill",
			[](Twin& twin) { return twin.Server().Proc_ReqUnitWeaponEquip(twin.hero, ReplacingWeapon(twin)); },
			[](Twin& twin) {
				RecvAckUnitWeaponEquip(
					{ .infos_ = { { static_cast<uint64_t>(twin.hero), static_cast<uint64_t>(ReplacingWeapon(twin)) } } });
			} },
		{ "a pupil of the highest grade leaves",
			[](Twin& twin) {
				const UnitRef unit = twin.Info().GetUnitData(twin.hero);
				return twin.Server().Proc_ReqUnitSell({ &unit, 1 });
			},
			[](Twin& twin) {
				// The price is reckoned while the pupil is still in the account, as the Recv
				// function takes the pupil away. The medals are part of the answer because the
				// hero has the highest grade.
				Answering server{ twin.Info() };
				server.Gold(GetUnitSellPrice(twin.Info(), twin.Hero())).Item(kMedal, twin.Info().GameConfig.UnitSellGetItemCnt);
				RecvAckUnitDispose({ server.pack, { { static_cast<uint64_t>(twin.hero) } } });
			} },
		{ "a core is sold",
			[](Twin& twin) {
				const ArtifactRef core = twin.Info().GetArtifactData(twin.core);
				return twin.Server().Proc_ReqArtifactDispose({ &core, 1 });
			},
			[](Twin& twin) {
				Answering server{ twin.Info() };
				// As with the pupil, the price must be read before the core is gone.
				server.Gold(GetArtifactSellPrice(twin.Info(), *twin.Info().GetArtifactData(twin.core)));
				RecvAckArtifactDispose({ server.pack, { { static_cast<uint64_t>(twin.core) } } });
			} },
		{ "awakening", [](Twin& twin) { return twin.Server().Proc_ReqUnitEvoUp(twin.hero, FiveNotes(twin.Info()), 100); },
			[](Twin& twin) { RecvAckUnitGrowEvol(Growth(twin, 1, 0x01010101)); } },
		{ "practice", [](Twin& twin) { return twin.Server().Proc_ReqUnitSkillUp(twin.hero, 1, FiveNotes(twin.Info()), 100); },
			[](Twin& twin) { RecvAckUnitGrowSklLv(Growth(twin, 0, 0x01010601)); } },
		{ "lessons from notes",
			[](Twin& twin) { return twin.Server().Proc_ReqUnitGrowExpLv(twin.Learner().UnitUID, FiveNotes(twin.Info()), 100); },
			[](Twin& twin) {
				const UnitData& learner = twin.Learner();
				// Starts at 0 because the learner has no experience yet, so the sum over the notes
				// is also the new total that the answer carries.
				int exp = 0;
				for (const MaterialSlotData& notes : FiveNotes(twin.Info()))
					exp += GetUnitMaterialExp(twin.Info(), notes, static_cast<int>(learner.TableData->AttributeType));
				// Growth speaks of the hero. The cost of five notes and 100 gold fits here as
				// well, but the target, the experience and the level are replaced with those of
				// the learner.
				PktMsgUnitGrowAck answer = Growth(twin, learner.Evolution, 0x01010101);
				answer.comGrow_.tgtUID_ = static_cast<uint64_t>(learner.UnitUID);
				answer.comGrow_.expLv_ = { static_cast<uint32_t>(exp),
					static_cast<uint8_t>(
						GetCurrentLevel(twin.Info(), ValueAt(twin.Info().GameConfig.UnitLevelUpIDByGrade, learner.Grade), exp)) };
				RecvAckUnitGrowExpLv(answer);
			} },
		{ "a higher grade",
			[](Twin& twin) {
				return twin.Server().Proc_ReqUnitGradeUp(std::array{ twin.Learner().UnitUID }, FiveNotes(twin.Info()), 100);
			},
			[](Twin& twin) {
				const Answering server{ twin.Info() };
				PktMsgUnitGrowGradeAck answer;
				answer.consume_.items_ = server.Used({ { kNote, 5 } });
				answer.consume_.goods_.goods_ = server.Left(100);
				answer.info_.info_ = { { { 0, 1 }, static_cast<uint64_t>(twin.Learner().UnitUID),
					static_cast<uint8_t>(twin.Learner().Grade + 1) } };
				RecvAckUnitGrowGrade(answer);
			} },
		{ "a weapon is made", [](Twin& twin) { return twin.Server().Proc_ReqUnitWeaponCreate(FirstRecipe(twin).first->ID); },
			[](Twin& twin) {
				// Taken once and kept, so that the cost and the product are sure to speak of the
				// same weapon.
				const auto [weapon, recipe] = FirstRecipe(twin);
				Answering server{ twin.Info() };
				PktMsgItemProductAck answer;
				answer.consume_.items_ = server.Used({ { recipe->ItemID1, recipe->Count1 }, { recipe->ItemID2, recipe->Count2 },
					{ recipe->ItemID3, recipe->Count3 }, { recipe->ItemID4, recipe->Count4 } });
				answer.consume_.goods_.goods_ = server.Left(recipe->CostValue);
				answer.product_ = server.Weapon(weapon->ID).pack;
				// The gold that is left stands in consume_ already. The entry that the pack starts
				// with would add a second, empty total.
				answer.product_.totalGoods_.clear();
				RecvAckUnitWeaponCreate(answer);
			} },
		{ "a core is worn", [](Twin& twin) { return twin.Server().Proc_ReqArtifactEquip(twin.hero, twin.core); },
			[](Twin& twin) {
				// The place of the core is given by its wearer: the kind is UNIT and the value is
				// the hero's number.
				RecvAckArtifactEquip({ .ret_ = { { { .uid_ = static_cast<uint64_t>(twin.core),
										   .posVal_ = static_cast<uint64_t>(twin.hero),
										   .posTP_ = eContentsPosKind::UNIT } } } });
			} },
		{ "a core and a pupil are locked",
			[](Twin& twin) {
				const ArtifactRef core = twin.Info().GetArtifactData(twin.core);
				const UnitRef unit = twin.Info().GetUnitData(twin.hero);
				return twin.Server().Proc_ReqArtifactSetState({ &core, 1 }) + twin.Server().Proc_ReqUnitSetState({ &unit, 1 });
			},
			[](Twin& twin) {
				RecvAckArtifactSetState({ .infos_ = { { static_cast<uint64_t>(twin.core), 1 } } });
				RecvAckUnitSetState({ .infos_ = { { static_cast<uint64_t>(twin.hero), 1 } } });
			} },
		{ "a new name", [](Twin& twin) { return twin.Server().Proc_NickNameChange("Nobody", 0); },
			[](Twin& twin) {
				const SelectCostRow& price = *twin.Tables().FindSelectCost(twin.Info().GameConfig.UserNameEditSelectGroup);
				// The price is read from the account before the call, because the braces are
				// evaluated before the function runs.
				RecvAckUserSetNick({ Answering{ twin.Info() }.Paid(GetSelectCostData(price, 0, 1)), { "Nobody" } });
			} },
		{ "more room for pupils",
			[](Twin& twin) {
				return twin.Server().Proc_ReqUserSlotCountUp(twin.Info().GameConfig.UnitSlotSelectGroup, NextRoom(twin).Index, 0);
			},
			[](Twin& twin) {
				// Both slot counts share one number, the cores in the upper 16 bits and the pupils
				// in the lower. 100 and 60 would make 6553660. The cores' count is repeated
				// unchanged, or the client would take it as 0.
				const uint32_t cores = static_cast<uint32_t>(twin.Info().UserData.MaxArtifactSlot);
				RecvAckUserSlotCountUp({ Answering{ twin.Info() }.Paid(GetSelectCostData(NextRoom(twin), 0, 1)),
					cores << 16 | static_cast<uint32_t>(NextRoom(twin).Index) });
			} },
		{ "a product of the shop", [](Twin& twin) { return twin.Server().Proc_Purchase(twin.Product(kOffer), 2, {}); },
			[](Twin& twin) {
				const StoreRow& offer = twin.Product(kOffer);
				Answering server{ twin.Info() };
				// Two pieces are bought, so the product, the price and the number sold all count
				// double.
				PktMsgStorePurchase answer{ .products_ = server.Item(offer.ProductIndex, 2 * offer.ProductValue).pack };
				// Replaces the empty total that the pack starts with by the amount left after the
				// purchase.
				answer.products_.totalGoods_ = {
					server.Paid({ offer.PurchaseType, offer.PurchaseIndex, 2 * offer.PurchaseValue }).goods_
				};
				answer.sales_.infos_ = { { .tid_ = static_cast<uint32_t>(offer.ID), .val_ = 2 } };
				RecvAckStorePurchase(answer);
			} },
		{ "research that needs two materials",
			[](Twin& twin) {
				// The local server raises the level from 3 to 4 itself. The online way below sets
				// 4 by hand and then books the materials that the step has cost.
				Research(twin, kLevel);
				return twin.Server().Proc_ReqUnitAttrStatLv(eUnitAttributeType::Destruction, eAttributeOptSlot(0));
			},
			[](Twin& twin) {
				const UnitAttributeStatRow& step = ResearchStep(twin);
				// Makes sure that this step really takes a second material, as the deed would
				// prove nothing about it otherwise.
				EXPECT_GT(step.ItemIndex2, 0);
				Research(twin, kLevel + 1);
				twin.Info().ApplyPktMsgMaterItem(
					Answering{ twin.Info() }.Used({ { step.ItemIndex, step.ItemValue }, { step.ItemIndex2, step.ItemValue2 } }));
			} },
		{ "an item that the bag has not held",
			[](Twin& twin) { return twin.Server().Proc_ReqMailTakeProduct(GiftOf(twin, eREWARDTYPE::ITEM, kInvitation), 0); },
			[](Twin& twin) { RecvAckMailTakeProductList({ .product_ = Answering{ twin.Info() }.Item(kInvitation, 1).pack }); } },
		{ "a pupil whom the album does not know",
			[](Twin& twin) { return twin.Server().Proc_ReqMailTakeProduct(GiftOf(twin, eREWARDTYPE::UNIT, kNewcomer), 0); },
			[](Twin& twin) {
				// The number of the new pupil must be the one that the local server gives out,
				// here the one after the hero's.
				RecvAckMailTakeProductList({ .product_ = Answering{ twin.Info() }.Unit(kNewcomer, twin.hero + 1).pack });
			} },
		{ "a pupil whom it knows",
			[](Twin& twin) { return twin.Server().Proc_ReqMailTakeProduct(GiftOf(twin, eREWARDTYPE::UNIT, kOldFriend), 0); },
			[](Twin& twin) {
				// The same answer for a pupil that the album knows, so Unit leaves out the album
				// entry and no new mark may appear.
				RecvAckMailTakeProductList({ .product_ = Answering{ twin.Info() }.Unit(kOldFriend, twin.hero + 1).pack });
			} },
	};
	for (const auto& deed : deeds)
	{
		SCOPED_TRACE(deed.name);
		// The descriptions are kept outside the block, since the offline twin is gone before the
		// online one is made.
		std::string before, offline;
		{
			Twin twin;
			before = twin.Describe();
			EXPECT_EQ(deed.offline(twin), LocalResult::kSuccess);
			offline = twin.Describe();
		}
		Twin twin;
		// If the two did not start alike, comparing their ends would mean nothing, so the test
		// stops here.
		ASSERT_EQ(twin.Describe(), before);
		deed.online(twin);
		EXPECT_EQ(offline, twin.Describe());
		// A deed that did nothing on either side would pass the comparison above; this catches it.
		EXPECT_NE(offline, before);
	}
}
