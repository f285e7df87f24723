/*
 * Runs tools for developers and testers directly, with delegates in place of disk, battery and
 * label. Tools that work in steps are advanced by hand through MoveNext, so no real time has to
 * pass. Tests that need build settings replace the static BuildSettings.Current and put a fresh
 * one back in finally, since it would otherwise reach into later tests.
 */
using System.Collections;
using Engine;
using Engine.Views;
using KalnMeta;

namespace KalnClient.Tests;

/// <summary>What developers and the tests of screens rely on.</summary>
public sealed class TestToolsTests
{
    [Fact]
    public void CalendarsHaveTwoPlayersWhereALockDecides()
    {
        List<TestUser> advent = [.. TestUser.AdventCalendar()], holidays = [.. TestUser.HolidayCalendar()];
        Assert.Equal((26, 19), (advent.Count, holidays.Count));
        Assert.Equal(("DAY 4_2: {userId}", "lock_advent_2024_day_4_02"), (advent[4].OutputText, advent[4].Segments["group_advent_2024_day_4"]));
        Assert.Null(holidays[3].Segments["group_holidays_2024_day_4"]);
        // Counted from 25 December as day 1, day 15 is 8 January of the next year.
        Assert.Equal((2025, 1, 8, "DAY 15: {userId}"), (holidays[^1].Year, holidays[^1].Month, holidays[^1].Day, holidays[^1].OutputText));
    }

    [Fact]
    public void TheStorageIsFilledUntilNothingFits()
    {
        List<string> saved = [];
        var steps = DebugUI.FillStorage((name, _) =>
        {
            // The first 120 saves succeed and the next one throws. FillStorage has to take that as
            // its end, or the exception would leave MoveNext and fail the test.
            if (saved.Count == 120) throw new IOException("No space left on device");
            saved.Add(name);
        });
        while (steps.MoveNext()) { }
        Assert.Equal(("fill_disk/FILL_0", "fill_disk/FILL_119"), (saved[0], saved[^1]));
    }

    [Fact]
    public void DevelopersCountWhatAPageIsMadeOf()
    {
        using World world = new(new(540, 960));
        foreach (var name in (string[])["Page", "Menu"])
        {
            var canvas = new SceneObject(name, typeof(Canvas));
            // Four letters give 4 / 3 + 1 = 2 images, of which only the first takes raycasts.
            for (var i = 0; i < name.Length / 3 + 1; i++) Shape.New<Image>("", "", canvas).RaycastTarget = i == 0;
        }
        // The image on the canvas itself takes raycasts as it is, which makes 3/2 for Menu and 5/3
        // in all: graphics first, raycast targets second.
        SceneObject.Find("Menu")!.Add<Image>();
        Assert.Equal("GraphicsRegistry 5/3\nPage: 2/1\nMenu: 3/2", DebugUI.DescribeGraphics());
    }

    [Fact]
    public void BattlesThatNobodyWatchesWaitForTheBattery()
    {
        // 0.159 shows as 15%, so the share is cut off and not rounded.
        var (battery, told, hasBegun) = (0.159f, "", false);
        IEnumerator steps = AutomaticTestingScreen.BeginWhenCharged([new() { name = "A" }, new() { name = "B" }], text => told = text, () => battery, () => hasBegun = true);
        steps.MoveNext();
        Assert.Equal("Waiting for battery to charge to 20%.\n\nCurrently: 15%", told);
        // Exactly 20% is enough. This step only announces the start; the one after it begins the
        // tests and ends the steps.
        battery = 0.2f;
        steps.MoveNext();
        Assert.Equal(("Started testing these configs: \"A, B\" in 5s..", false), (told, hasBegun));
        Assert.False(steps.MoveNext());
        Assert.True(hasBegun);
    }

    [Fact]
    public void WhoeverWaitsForAPageIsToldThatItIsOver()
    {
        var (commands, done, message) = (TestDouble.New<TestViewCommandExecutor>().Object, 0, 0L);
        commands.ShowIfNeededUnlockedUnitScreen(() => done++);
        commands.ShowUnlockUnitScreen([], () => done++);
        commands.KickGuildMember("", "", null);
        commands.SendGuildChatMessage("", (id, _) => message = id ?? 0);
        Assert.Equal((2, 1), (done, message));
        // Names of 3 to 10 letters are accepted; 2 and 11 lie just outside.
        Assert.Equal(
            [ChangePlayerNameResult.LengthOutOfRange, ChangePlayerNameResult.OK, ChangePlayerNameResult.OK, ChangePlayerNameResult.LengthOutOfRange],
            new[] { 2, 3, 10, 11 }.Select(length => commands.UpdatePlayerName(new('a', length))));
    }

    /// <summary>Nobody should try something on the one with all players by mistake.</summary>
    [Theory]
    [InlineData(null, "https://game.example.org", null)]
    [InlineData("http://localhost:8080", "https://game.example.org", "Local ENV")]
    [InlineData("staging.example.org", "https://game.example.org", "QA ENV")]
    [InlineData("game.example.org", "https://game.example.org/", "LIVE ENV")]
    [InlineData("staging.example.org", null, "LIVE ENV")]
    public void DevelopersAreToldOnWhichServerTheyAre(string? server, string? live, string? label)
    {
        // A scheme or a closing slash does not hide the live server, no server gives no label, and
        // with no live server set a remote one counts as live.
        BuildSettings.Current = new() { liveServer = live };
        try
        {
            Assert.Equal(label, DebugInfoManager.NameOf(EnvironmentData.For(server)));
        }
        finally
        {
            BuildSettings.Current = new();
        }
    }

    [Theory]
    [InlineData("http://localhost:8080", "a/b", "http://localhost:9000/user/a%2Fb")]
    [InlineData("game.example.org", "me", "https://admin.game.example.org/user/me")]
    [InlineData("game.example.org", "", null)]
    public void TheAdminToolHasAPageForEachPlayer(string server, string player, string? page)
    {
        // The template is filled with the host, while a local server goes to port 9000 instead. A
        // slash in the id is escaped, and an empty id gives no page.
        BuildSettings.Current = new() { adminToolHost = "admin.{HOST}" };
        try
        {
            Assert.Equal(page, new KalnServiceEndpointData(EnvironmentData.For(server)).AdminToolPage(player));
        }
        finally
        {
            BuildSettings.Current = new();
        }
    }
}
