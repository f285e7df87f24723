/*
 * Plays the guild boss by taps on the real screens, with a clock that only the tests move. Begin
 * makes a player with 30 won battles and a guild, opens the application and hands back the boss
 * progression, which the tests compare with what the screens show. One test follows a boss from
 * bomb to chest, one goes over the end of a season, and one tries the ways in which another attack
 * can be refused. Server answers and animations need frames, so each change of the clock is
 * followed by Step before anything is checked.
 */
using Engine;
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Tests;

public sealed class GuildBossGameTests
{
    /// <summary>
    /// Bounds for loops that wait on the game, so that a screen that does not come fails the test
    /// instead of hanging it. LongestWait is 400 frames of 1/30 second, about 13 seconds.
    /// </summary>
    private const int Heroes = 5, Battles = 30, LongestBattle = 20_000, LongestWait = 400, MaxTaps = 60, MostDays = 6;

    /// <summary>A season has just begun.</summary>
    private readonly TestClock _clock = new(new(2026, 12, 28, 3, 0, 0, DateTimeKind.Utc));

    /// <summary>
    /// Set by Begin, which each test calls after it has opened its world. One test needs it to cut
    /// the line to the server.
    /// </summary>
    private LocalPlayer _player = null!;

    /// <summary>From the guild's page through a bomb and an attack that the computer fights, to the chest of a boss that all have brought down. All by taps.</summary>
    [Fact, Trait("Category", "Slow")]
    public void ABossFallsToThePlayerAndTheGuild()
    {
        using var world = GameWorld.Open();
        List<string> errors = GameWorld.ListErrors(world);
        IGuildBossProgression boss = Begin();

        NewPlayerTests.Tap(world, "UI/Tabs_Guild");
        NewPlayerTests.Tap(world, "UI/GameMode_Screen_GuildBoss_Title");
        // This model is kept through the whole test: its RemainingHP is read again after each
        // blow, and at the end the current encounter must be another object.
        GuildBossEncounterModel first = boss.GetCurrentBossEncounter()!;
        int health = first.RemainingHP;
        ThrowBomb(world);
        Assert.InRange(health - first.RemainingHP, boss.GetMinMaxBombDamage()!.Value.Min, boss.GetMinMaxBombDamage()!.Value.Max);
        // A second one only comes with time.
        health = first.RemainingHP;
        NewPlayerTests.Tap(world, "UI/GuildBoss_Bomb");
        Assert.Equal(health, first.RemainingHP);

        // Read before the attack, because the token is taken when the battle starts and not when
        // it ends.
        int tokens = boss.BattleTokens.GetCurrentAmount();
        NewPlayerTests.Tap(world, "UI/GuildBoss_Attack");
        Step(world, 40);
        // The same name is tapped twice: first on the boss's page, and 40 frames later on what
        // that tap has opened.
        NewPlayerTests.Tap(world, "UI/GuildBoss_Attack");
        NewPlayerTests.Tap(world, "StartBattle");
        Assert.Equal(tokens - 1, boss.BattleTokens.GetCurrentAmount());
        Globals.Get().settings.SetGameSpeed(BattleSpeed.Fastest);
        NewPlayerTests.LetComputerPlay(world);
        for (int i = 0; i < LongestBattle && SceneObject.FindAll<GuildBossBattleEndScreen>().Length == 0; i++) world.Step(1 / 15f);
        NewPlayerTests.Tap(world, "PostReplay");
        NewPlayerTests.Tap(world, "Continue");
        Assert.NotNull(NewPlayerTests.Await(world, "UI/GuildBoss_Attack"));
        Assert.True(first.RemainingHP < health);

        // The guild can watch the attack.
        NewPlayerTests.Tap(world, "UI/Tabs_Guild");
        NewPlayerTests.Tap(world, "UI/GuildScreen_Chat_Replay_Play");
        Assert.NotNull(NewPlayerTests.Await(world, "PlayPause"));
        Assert.IsType<UserReplayGameModeSource>(SceneObject.FindAll<KalnMainView>()[0].Initialization.StartingGameMode);
        // Its rounds run out before their eyes.
        var hud = SceneObject.FindAll<GuildBossHud>().Single(it => it.ActiveAndEnabled);
        // The first label that shows a number above 1 is taken for the rounds left, so that one
        // more round can still be counted down.
        var rounds = hud.GetInChildren<TextLabel>().First(it => int.TryParse(it.Text, out var number) && number > 1);
        var shown = int.Parse(rounds.Text);
        NewPlayerTests.Tap(world, "PlayPause");
        for (int i = 0; i < LongestBattle && rounds.Text == $"{shown}"; i++) world.Step(1 / 15f);
        // The replay runs only until the number changes, and it must have gone down by exactly
        // one.
        Assert.Equal($"{shown - 1}", rounds.Text);
        NewPlayerTests.Tap(world, "Pause");
        NewPlayerTests.Tap(world, "UI/PauseMenu_Surrender");
        NewPlayerTests.Tap(world, "UI/GameMode_Screen_GuildBoss_Title");

        // The others go on.
        for (int day = 0; day < MostDays && SceneObject.FindAll<GuildBossRewardPopup>().All(it => it.IsHidden()); day++)
        {
            _clock.Now = _clock.Now.AddDays(1);
            Step(world, LongestWait);
        }
        // The reward waits in the progression before the chest is opened. Once it is claimed there
        // is none, and the next encounter has begun.
        Assert.Equal(first.SetGuildXp, boss.GetPendingBossReward()!.guildXp);
        OpenChest(world);
        Assert.NotNull(NewPlayerTests.Await(world, "UI/GuildBoss_Attack"));
        Assert.Null(boss.GetPendingBossReward());
        Assert.NotSame(first, boss.GetCurrentBossEncounter());
        Assert.True(errors.Count == 0, string.Join("\n", errors));
    }

    private static void ThrowBomb(World world)
    {
        NewPlayerTests.Tap(world, "UI/GuildBoss_Bomb");
        Step(world, 20);
    }

    [Fact, Trait("Category", "Slow")]
    public void ASeasonEndsWithAChestAndAnotherOneBegins()
    {
        using var world = GameWorld.Open();
        List<string> errors = GameWorld.ListErrors(world);
        // The last evening of a season.
        _clock.Now = _clock.Now.AddDays(6).AddHours(17);
        // Begin comes after the clock was moved, so the player starts at 20:00 on 3 January and
        // not at the season's beginning.
        IGuildBossProgression boss = Begin();
        int season = boss.GetSeasonId()!.Value;
        NewPlayerTests.Tap(world, "UI/Tabs_Guild");
        NewPlayerTests.Tap(world, "UI/GameMode_Screen_GuildBoss_Title");
        ThrowBomb(world);

        // 22:30 on the same evening: the season takes no more attacks, but its result is not out
        // yet. Six hours later, at 4:30, the next one runs.
        _clock.Now = _clock.Now.AddHours(2.5);
        Step(world, LongestWait);
        Assert.Equal(GuildBossLogicState.SeasonEnding, boss.GetCurrentState());
        Assert.Null(NewPlayerTests.Find("UI/GuildBoss_Attack"));
        NewPlayerTests.Tap(world, "UI/PVP_Screen_Ranking");
        Step(world, LongestWait);
        // The ranking must be open to look at while the attack button is gone.
        Assert.Contains(SceneObject.FindAll<GuildBossLeaderboardEntry>(), it => it.ActiveAndEnabled);

        _clock.Now = _clock.Now.AddHours(6);
        Step(world, LongestWait);
        OpenChest(world);
        Step(world, LongestWait);
        NewPlayerTests.Tap(world, "UI/GuildBoss_Battles");
        Assert.NotNull(NewPlayerTests.Await(world, "UI/GuildBoss_Attack"));
        // The number goes up by exactly one, so no season is skipped or begun twice.
        Assert.Equal((season + 1, GuildBossLogicState.SeasonRunning), (boss.GetSeasonId()!.Value, boss.GetCurrentState()));
        Assert.Null(boss.GetSeasonEndReward());
        Assert.True(errors.Count == 0, string.Join("\n", errors));
    }

    /// <summary>Much can happen while the result is read. It stays as long as no other battle begins, so that there is always a way on.</summary>
    [Fact, Trait("Category", "Slow")]
    public void WhoeverCannotAttackAgainIsToldWhy()
    {
        using var world = GameWorld.Open();
        List<string> errors = GameWorld.ListErrors(world);
        IGuildBossProgression boss = Begin();
        NewPlayerTests.Tap(world, "UI/Tabs_Guild");
        NewPlayerTests.Tap(world, "UI/GameMode_Screen_GuildBoss_Title");
        NewPlayerTests.Tap(world, "UI/GuildBoss_Attack");
        Step(world, 40);
        NewPlayerTests.Tap(world, "UI/GuildBoss_Attack");
        // The tokens go during the battle, so the result screen opens with none left and its Retry
        // can only give a message.
        Fight(takesLastToken: true);
        // The button waits for the next one.
        NewPlayerTests.Tap(world, "Retry");
        NewPlayerTests.Tap(world, "UI/UI_Message_Popup_Button_Okay");
        // One token is for the battle that follows, the other must be left over, as the check
        // after it demands. Otherwise the missing token could hide the missing connection in the
        // first case.
        boss.BattleTokens.Add(2);
        NewPlayerTests.Tap(world, "Retry");
        Fight();
        Assert.True(boss.BattleTokens.CanSpendDefaultAmount());
        // Kept so that each round can put it back; only the first cause replaces it.
        Func<IServerTransport, IServerTransport> line = _player.Services.webSender.Line!;
        // Each cause comes with the text that must be shown for it. The order matters: the tokens
        // are still there for the first case, and the clock jumps last because the season does not
        // come back.
        foreach (var (cause, term) in new (Action, string)[]
        {
            (() => _player.Services.webSender.Line = _ => ServerTransport.For("", null), "UI/Generic_NotConnection_Flyout"),
            (() => { while (boss.BattleTokens.CanSpendDefaultAmount()) boss.BattleTokens.SpendDefaultAmount(); }, "UI/GuildBossBattleBriefingPopup_BattleButton_OutOfBattleTokens_Flyout"),
            (() => _clock.Now = _clock.Now.AddDays(8), "UI/GuildBoss_SeasonIsOver"),
        })
        {
            cause();
            Step(world, LongestWait);
            NewPlayerTests.Tap(world, "Retry");
            // Exactly one message may be open, and it must carry the expected term.
            Assert.Contains(term, Assert.Single(SceneObject.FindAll<GenericMessagePopup>(), it => !it.IsHidden()).GetInChildren<Localize>().Select(it => it.Term));
            NewPlayerTests.Tap(world, "UI/UI_Message_Popup_Button_Okay");
            _player.Services.webSender.Line = line;
        }
        // The result screen has outlived three refusals and must still lead out.
        NewPlayerTests.Tap(world, "Continue");
        // The season that is over brings its chest.
        Assert.NotNull(NewPlayerTests.Await(world, "UI/PvP_EndOfSeasonPopup_OpenButton_Label"));
        Assert.True(errors.Count == 0, string.Join("\n", errors));

        void Fight(bool takesLastToken = false)
        {
            NewPlayerTests.Tap(world, "StartBattle");
            Assert.NotNull(NewPlayerTests.Await(world, "Pause"));
            while (takesLastToken && boss.BattleTokens.CanSpendDefaultAmount()) boss.BattleTokens.SpendDefaultAmount();
            // The battle is lost at once, since only the result screen matters here. Pause has to
            // be there first, as it shows that the battle has begun.
            SceneObject.FindAll<KalnMainView>()[0].GameViews.CheatFinishBattleAction!(BattleEndReason.EnemyWon);
        }
    }

    /// <summary>Somebody who has just joined a guild.</summary>
    private IGuildBossProgression Begin()
    {
        KalnCore.Seeds.Repeat(1);
        var content = GameContent.Load(Folders.Content);
        LocalPlayer player = _player = new(content, null, new(Time: _clock));
        // Won battles bring the player as far as guilds. The first five unlocked heroes take part
        // in each, and GoOn follows before the next one is fought.
        for (int i = 1; i <= Battles; i++)
        {
            player.EndBattle(i, 3, false, player.Progression.UnitProgression.GetUnlockedUnitIds().Take(Heroes).ToDictionary(hero => hero, _ => 100), Placeholder.Of<IBattleStatisticQuery>());
            MadeUpPlayer.GoOn(player);
        }
        MadeUpPlayer.JoinGuild(player);
        KalnApplication.Open(content, player);
        return player.Progression.guildBossProgression;
    }

    /// <summary>
    /// The opening button leads to a chest screen that wants a tap for each thing it shows. The
    /// middle is tapped once a second until every such screen is hidden, at most 60 times.
    /// </summary>
    private static void OpenChest(World world)
    {
        NewPlayerTests.Tap(world, "UI/PvP_EndOfSeasonPopup_OpenButton_Label");
        Step(world, 30);
        for (int i = 0; i < MaxTaps && SceneObject.FindAll<KalnChestScreen>().Any(it => !it.IsHidden()); i++)
        {
            EventRouter.TapAt(Display.Size / 2);
            Step(world, 30);
        }
    }

    private static void Step(World world, int frames)
    {
        for (int i = 0; i < frames; i++) world.Step(1 / 30f);
    }
}
