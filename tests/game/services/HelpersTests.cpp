/*
 * Checks three small helpers by themselves: the text form of a DataSet, the states and callback of
 * a web request, and the search for deleted assets by type.
 */
#include "game/services/DataSet.h"
#include "game/services/WWWHelper.h"

#include "game/tables/DeleteAssetsTable.h"

#include <gtest/gtest.h>

#include <fstream>

TEST(DataSets, AreWrittenAsOneText)
{
	DataSet one;
	one.Add("Player", { { "name", std::string("Mira \"the Hammer\"") }, { "level", int64_t(7) } });
	EXPECT_EQ(one.Convert(), R"({ "name":"Mira \"the Hammer\"","level":"7"})");

	DataSet two = one;
	two.Add("Units", { { "id", int64_t(1) } });
	// A second Add under the same name appends a row to that table. Its new column, power, gets an
	// empty value in the row before.
	two.Add("Units", { { "id", int64_t(2) }, { "power", 1.5 } });
	two.Tables.back().bSingle = false;
	two.Tables.push_back({ "Empty", true, {}, {} });
	EXPECT_EQ(two.Convert(),
		R"({ "Player":{"name":"Mira \"the Hammer\"","level":"7"},)"
		R"("Units":[{"id":"1","power":""},{"id":"2","power":"1.5"}],"Empty":{ }})");
}

TEST(WebRequests, TellWhoeverListens)
{
	const std::string file = testing::TempDir() + "dravix-request.txt";
	// The temporary stream closes at the end of this statement, so the text is in the file before
	// the request reads it.
	std::ofstream(file) << "hello";
	World world;
	WWWHelper& helper = WWWHelper::Instance();
	std::vector<std::string> heard;
	helper.OnHttpRequest = [&](const HttpAnswer& answer, bool isGood) { heard.push_back(isGood ? answer.body : "failed"); };
	EXPECT_EQ(helper.GetState(), WWWHelper::RequestState::Waiting);
	helper.get("file://" + file);
	// The answer arrives while the world steps, so waiting means stepping.
	while (heard.size() < 1)
		world.Step(0.02f);
	helper.get("file://" + file + ".missing");
	EXPECT_EQ(helper.GetState(), WWWHelper::RequestState::Reading);
	while (heard.size() < 2)
		world.Step(0.02f);
	EXPECT_EQ(heard, (std::vector<std::string>{ "hello", "failed" }));
	EXPECT_EQ(helper.GetState(), WWWHelper::RequestState::Done);
}

TEST(DeletedAssets, AreFoundByTheirType)
{
	DeleteAssetsTable table;
	table.Infos.Add({ .Type = 2, .Path = "Icon/Old.png" });
	table.Infos.Add({ .Type = 2, .Path = "Icon/Older.png" });
	ASSERT_NE(table.FindInfo(2), nullptr);
	// Two rows have type 2, and the one added first is returned.
	EXPECT_EQ(table.FindInfo(2)->Path.View(), "Icon/Old.png");
	EXPECT_EQ(table.FindInfo(3), nullptr);
	EXPECT_EQ(table.FindAllInfo([](const InfoRow& row) { return row.Type == 2; }).size(), 2u);
}
