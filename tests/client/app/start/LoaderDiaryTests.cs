/*
 * Sends the loader along a fixed chain of ways and compares what each shows with the lines of a
 * diary: texts, last percentage, scene reached, and page or battle. The other tests start a second
 * way while a first is under way or just begun, and check which of them wins. Tests build the
 * application first, then begin a way through Loader or the menus, and step the world until
 * loading is over. Scenes, menus and the running battle are reached through statics, so each test
 * has to leave them in order.
 */
using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

/// <summary>What players see on the way from one part of the game to the next, and where it ends.</summary>
public sealed class LoaderDiaryTests : IDisposable
{
    private static readonly Diary _diary = new("client", "app", "start", "LoaderDiary.txt");

    private readonly Diary.StillClock _clock = new();
    private readonly World _world = new(new(540, 960));

    public void Dispose()
    {
        // The running battle is static and would outlive this world, so it is ended before the
        // world goes.
        KalnMainView.SetBattleNotRunning();
        _world.Dispose();
        _clock.Dispose();
    }

    /// <summary>
    /// Looked up at each use, because the application is built only inside the tests, after this
    /// class is constructed.
    /// </summary>
    private static MenuSystems Menus => Globals.Get().menuSystems;

    /// <summary>One after the other; the last one has no way back.</summary>
    private static readonly (string Name, Action Begin)[] _ways =
    [
        ("start", () => Loader.LoadMeta()), ("battle", Fight), ("end of a battle", Leave), ("maintenance", Loader.LoadMaintenance), ("after maintenance", () => Loader.LoadMeta()), ("no room left", () => Loader.LoadDiskFull()),
        ("home without room", () => Loader.LoadMeta()), ("room again", Loader.GoOnAfterDiskFull), ("suspended", Loader.LoadSuspended),
        ("allowed again", () =>
        {
            Loader.AllowNonSuspensionScenes();
            Loader.LoadMeta();
        }),
        ("battle in a wide window", () =>
        {
            // The size stays for the ways that follow, so the last ones are seen in a wide window
            // too.
            Display.Size = new(960, 540);
            Fight();
        }),
        ("too old in a battle", () => Loader.LoadForceClientUpdate(ForceUpdateReason.Global, "2.4")), ("end of it", Leave), ("home in an old game", () => Loader.LoadMeta()),
    ];

    [Theory, InlineData(0), InlineData(20)]
    public void EachWayLooksAsItsLineSays(int battlesWon)
    {
        Seeds.Repeat(1);
        Art.ArtFamilies.Define();
        var content = GameContent.Load(Path.GetDirectoryName(ContentFolder.Of("game"))!);
        LocalPlayer player = new(content, null);
        player.Services.localBackend!.LeaveCalendar();
        MadeUpPlayer.WinBattles(player, battlesWon);
        KalnApplication.Build(content, player);
        Terms.Start(Diary.Language);
        List<string> faults = [];
        // Kept across the ways, so that two loading screens with tips in a row can be compared.
        var lastTip = "";
        foreach (var (name, begin) in _ways)
        {
            begin();
            List<string> seen = [];
            var progress = "";
            Beside.Wait(() => !Loader.IsLoading(), () =>
            {
                _world.Step(1 / 15f);
                // Only frames in which the first loading screen is fully opaque are read; texts
                // during a fade are passed over.
                if (SceneObject.FindAll<LoadingScreen>() is not [{ Alpha: 1 } screen, ..]) return;
                var now = screen.GetInChildren<TextLabel>().Where(it => it.ActiveAndEnabled && it.Text != "").Select(it => it.Text).ToList();
                // Each text is noted once, in the order in which it first appears. Percentages
                // would add a new entry at nearly every step, so they are kept apart.
                seen.AddRange(now.Where(it => !it.EndsWith('%') && !seen.Contains(it)));
                // Ends as the last percentage seen; a frame without one leaves the earlier value.
                progress = now.Find(it => it.EndsWith('%')) ?? progress;
            });
            // A third of a second more, so that the page is read after loading has ended and not
            // in the same step.
            for (var i = 0; i < 5; i++) _world.Step(1 / 15f);
            // Any but the last one.
            if (seen.Find(content.Config.tips!.Contains) is { } tip)
            {
                Assert.NotEqual(lastTip, tip);
                // Remembers the tip for the next way and replaces it in the list, so the diary
                // line doesn't depend on which tip was drawn.
                seen[seen.IndexOf(lastTip = tip)] = "(a tip)";
            }
            // Where nothing can be played there is one button.
            var ways = SceneObject.FindAll<Button>().Select(it => it.SceneObject.Name).Where(it => it is "UI/GameIsOpen_TryAgain" or "UI/QuitGamePopup_QuitButton").Select(Diary.End);
            string[] end = [progress, $"to {Scenes.Active.Name}", RunningBattle.IsActive ? "a battle" : $"{Menus.PageOnTop?.GetType().Name}", .. ways];
            // Differences are collected instead of failing at once, because later ways start from
            // where earlier ones ended and one run should report them all. The key for no battles
            // won is, for instance, "beginner, start".
            if (_diary.FindFault($"{(battlesWon == 0 ? "beginner" : "experienced")}, {name}", [.. seen, .. end]) is { } fault) faults.Add(fault);
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    /// <summary>As by two taps: the first battle goes on, and leads back to where it was begun.</summary>
    [Fact]
    public void ASecondBattleChangesNothingAboutTheFirst()
    {
        Begin();
        Fight();
        // Taken before the second start, which must leave the mode alone and must not leave a
        // chosen place behind in the menus.
        var mode = RunningBattle.Mode;
        Menus.Battles!.StartTreasureBeachMatch(0, 0, 0);
        Assert.Equal((mode, false), (RunningBattle.Mode, ((VisualQuery)Menus.visualQuery).HasChosenPlace));
    }

    /// <summary>A late answer must neither pay for a battle that does not come, nor let the menus speak in the one that does.</summary>
    [Fact]
    public void WhoeverComesInBetweenChangesNothing()
    {
        var player = Begin();
        Loader.LoadMeta();
        var energy = Energy();
        // Begun while the way to the menus is still loading: it is refused, so no energy is spent
        // and no battle becomes active.
        Fight();
        Assert.Equal((energy, false), (Energy(), RunningBattle.IsActive));
        Beside.Wait(() => !Loader.IsLoading(), () => _world.Step(1 / 15f));
        Assert.NotNull(Menus.PageOnTop);
        Fight();
        // The reverse order: the battle is active as soon as it is begun, and a later call for the
        // menus doesn't displace it.
        Loader.LoadMeta();
        Assert.True(RunningBattle.IsActive);
        Beside.Wait(() => !Loader.IsLoading(), () => _world.Step(1 / 15f));
        Assert.True(RunningBattle.IsBattleActive);

        int Energy() => player.Progression.staminaProgression.GetCurrentAmount();
    }

    /// <summary>The server's state may come while the way still leads to the page that says so.</summary>
    [Fact]
    public void WhoeverMayPlayAgainIsNotLeftOutside()
    {
        Begin();
        Loader.LoadSuspended();
        // A single step, so that the way to the suspended page has begun when permission arrives.
        // The wait below therefore asks for the menu scene as well as for the end of loading.
        _world.Step(1 / 15f);
        Loader.AllowNonSuspensionScenes();
        Loader.LoadMeta();
        Beside.Wait(() => !Loader.IsLoading() && Scenes.Active.Name == nameof(KalnScene.KalnMeta), () => _world.Step(1 / 15f));
    }

    /// <summary>As somebody who has won some battles.</summary>
    private static LocalPlayer Begin()
    {
        var content = GameContent.Load(Path.GetDirectoryName(ContentFolder.Of("game"))!);
        LocalPlayer player = new(content, null);
        MadeUpPlayer.WinBattles(player, 20);
        KalnApplication.Build(content, player);
        return player;
    }

    /// <summary>
    /// Starts at the furthest location reached in the funnel campaign and returns without waiting
    /// for the loading to end.
    /// </summary>
    private static void Fight()
    {
        var campaign = Menus.Player.campaignProgressions.GetFunnelCampaign();
        Menus.Battles!.StartCampaignMatch(campaign.CampaignId, campaign.GetLastLocationIndexReached(), campaign.CampaignType);
    }

    /// <summary>
    /// Needs a battle view in the scene; without one the index throws.
    /// </summary>
    private static void Leave() => SceneObject.FindAll<KalnMainView>()[0].EndBattleAndGoToMeta();
}
