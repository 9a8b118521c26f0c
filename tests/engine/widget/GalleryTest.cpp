#include "Screen.h"

#include <gtest/gtest.h>

TEST(Gallery, ShowsEverything)
{
	Screen screen;
	screen.templates.Create("Gallery/Widgets", screen.world, &screen.root.Owner());
	screen.Run(0.5f);
	for (const char* page : { "Controls", "Text", "Lists", "Images" })
	{
		screen.events.Press(std::string(page) + "Tab");
		screen.Run(0.5f);
		screen.Shoot(page);
	}
}
