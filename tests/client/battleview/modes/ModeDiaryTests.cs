/*
 * Plays the game's battle modes from the menus to their various ends, and compares what the
 * screens say and what the player gains or loses with recorded diaries. Open builds a fresh world
 * with a made-up player, Prepare and Refill supply what a mode needs, Begin starts a battle, and
 * Tell, TapSigns and TellColours compare what can be seen. Compare lists the changes in the
 * player's data since its last call, so calls with a dropped result set a new starting point.
 * Deviations and logged errors gather in _faults, which tests assert to be empty at their end.
 * Game time moves only when the tests step it, mostly through Pass, and Await also taps away
 * lessons and rewards.
 */
using System.Globalization;
using System.Text.RegularExpressions;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient.Tests;

/// <summary>What the battles of each mode say before they begin, to whoever pauses, and at each of their ends, and what becomes of the player then.</summary>
[Trait("Seconds", "35")]
public sealed partial class ModeDiaryTests : IDisposable
{
    /// <summary>
    /// Bounds the loops that wait for something. In Await a round takes at least 3 frames, so 200
    /// rounds are 600 frames or more, which is 90 seconds of game time.
    /// </summary>
    private const int Patience = 200;
    private const int Battles = 45, Tier = 1;
    private const string Fight = "UI/BattlePreviewPopup_Battle";
    /// <summary>
    /// Length of one frame in Pass, in seconds. It is long so that few frames suffice: 20 of them
    /// are 3 seconds of the game.
    /// </summary>
    private const float Frame = 0.15f;
    /// <summary>
    /// GivenUp, TooLate, Opened and Closed are names of ends made up here, not values of
    /// BattleEndReason, so they must not reach Enum.Parse. GiveUp and Anew are names of buttons.
    /// </summary>
    private const string GivenUp = "GivenUp", GiveUp = "UI/PauseMenu_Surrender", Anew = "UI/PauseMenu_Retry", TooLate = "TooLate", Opened = "Opened", Closed = "Closed";

    private static readonly Diary _diary = new("client", "battleview", "modes", "ModeDiary.txt"), _colours = new("client", "battleview", "modes", "ModeColours.txt");

    /// <summary>Guilds take their places then.</summary>
    private static readonly DateTime _preparation = new(2026, 12, 28, 12, 0, 0, DateTimeKind.Utc);

    /// <summary>
    /// Find takes whichever of the names in such a list can be reached first, so one list covers
    /// the variants of a button.
    /// </summary>
    private static readonly string[] _start = ["StartBattle", "StartBattleWithMachine"];
    private static readonly string[] _again = ["Retry", "RetryWithoutCost", "UI/BattleEndScreen_PlayAgain", "UI/BattleEndScreen_Retry"], _refused = ["UI/UI_Message_Popup_Button_Okay"], _goOn = ["Continue", "UI/BattleResult_Map"];

    /// <summary>Whose last enemy has fallen when the window is closed. In all others the battle still goes on.</summary>
    private static readonly string[] _decided = ["Campaign", "CampaignEvent", "LinearHeroEvent", "Waves", "TreasureBeach"];

    /// <summary>What leads on, changes who fights, or is told elsewhere.</summary>
    private static readonly string[] _leading = [.. _start, .. _again, .. _goOn, "RetryFirst", "UI/BattleResult_Next", "Refill", "RemoveAll", "NextWave", "ChooseButton", "Reroll", "Pause", "Close", "Start", "UI/HeroStep_Go", "UI/Tutorial_Skip", "AutoPlayOff", "Difficulty", "PlayerPower", "EnemyPower"];

    /// <summary>Parts of the player's state that tell nothing of a battle.</summary>
    private static readonly string[] _left = ["debug", "userFunnel", "battleReconciliation"];

    /// <summary>
    /// Time on this clock moves when a test adds to Passed, so waiting does not depend on how long
    /// the test itself runs.
    /// </summary>
    private readonly Diary.StillClock _clock = new();
    private readonly World _world = new(new(540, 960));
    /// <summary>
    /// Deviations are collected instead of thrown, so that one run reports them together. Errors
    /// logged by the world end up here too.
    /// </summary>
    private readonly List<string> _faults = [];
    /// <summary>
    /// Both are set by Open, which a test has to call before it uses P, Menus or the helpers that
    /// need a player.
    /// </summary>
    private GameContent _content = null!;
    private LocalPlayer _player = null!;
    /// <summary>
    /// The player's data as Compare saw it last, with the path of a value as key and its text as
    /// value.
    /// </summary>
    private Dictionary<string, string> _known = [];

    /// <summary>
    /// Time scale, running battle and time travel are static and would otherwise reach into the
    /// next test.
    /// </summary>
    public void Dispose()
    {
        BattleTime.SetTimeScale(1);
        KalnMainView.SetBattleNotRunning();
        _world.Dispose();
        _clock.Dispose();
        TimeManager.SetTimeTravel(0, null);
    }

    /// <summary>
    /// Looks the progression up at each use, since a test may replace _player by one that it has
    /// loaded again.
    /// </summary>
    private UserProgression P => _player.Progression;
    private static MenuSystems Menus => Globals.Get().menuSystems;

    /// <summary>
    /// One pass through the loop is one battle: refill, begin, deploy, fight to the given end, then
    /// tell the screen and the changes. The first pass, which is won, also describes deployment,
    /// battle and signs, as these would be the same in later ones. After the loop the won battle is
    /// watched in some modes, and a last one is left by closing the window.
    /// </summary>
    [Theory]
    [InlineData("Campaign"), InlineData("Mirror"), InlineData("Pvp"), InlineData("Friendly"), InlineData("Waves"), InlineData("TreasureBeach"), InlineData("GuildBoss"), InlineData("GuildWars"), InlineData("RefusedWar")]
    [InlineData("LegendaryEvent", "legendary"), InlineData("LinearHeroEvent", "linearHero"), InlineData("Survival", "season"), InlineData("MachinesOfWar", "machines"), InlineData("CampaignEvent", "campaignEvent")]
    public void EachEndOfAModeIsAsItsLinesSay(string mode, string? liveEvent = null)
    {
        Open(mode, liveEvent);
        Replay? won = null;
        string? told = null;
        // TooLate moves the end of the events into the past. Their times are kept here and put
        // back before the last battle is begun.
        var events = _player.Data.liveEvents.liveEvents.ToDictionary(it => it, it => it.activeTimeSlot);
        // The order matters: GivenUp follows a battle that was not won, so that it can be begun
        // with the button for another try. TooLate comes last, since afterwards the events are
        // over.
        foreach (var end in (string[])[nameof(BattleEndReason.PlayerWon), nameof(BattleEndReason.EnemyWon), nameof(BattleEndReason.OutOfRounds), GivenUp, .. liveEvent != null ? [TooLate] : mode == "TreasureBeach" ? (string[])[Opened] : []])
        {
            // Done before each battle, because the one before may have used up the tokens or ended
            // the run.
            Refill(mode);
            // Only a little is left to break.
            if (end == Opened) P.TreasureBeachProgression.CheatToState(0, 0, 0, 7400);
            // The last one is begun by the button that offers it after a defeat.
            if (end == GivenUp && Find(_again) != null) Tap(_again);
            else
            {
                // Uses the name of the end before, whose screen may still be open. In the first
                // pass it is null, and no button is looked for.
                Leave(told);
                Begin(mode);
            }
            // In the refused war a message stands where the others show their button to start.
            Await(() => Find(mode == "RefusedWar" ? _refused : _start) != null);
            if (end == nameof(BattleEndReason.PlayerWon))
            {
                Tell($"{mode}: deployment");
                TellColours($"{mode}: deployment");
                TapSigns<UnitDeploymentHud>($"{mode}: deployment");
                // Tapping the signs may have switched the cards to another kind, and the next step
                // looks for the last card among the ordinary ones.
                foreach (var hud in SceneObject.FindAll<UnitDeploymentHud>()) hud.HandleOnSwitchToStandardUnitsTapped();
                TapLastCard(mode);
                if (mode == "MachinesOfWar") PlaceMachine(SceneObject.FindAll<KalnMainView>()[0]);
            }
            // That war is made up, and its server knows nothing of it. Somebody has to fight there, which is told before the battle.
            if (mode is "RefusedWar" or "Mirror") break;
            var view = SceneObject.FindAll<KalnMainView>()[0];
            if (mode == "GuildWars") Deploy(view);
            // With a place left free it takes a second tap.
            for (var i = 0; i < 2 && Find(_start) != null; i++)
            {
                Tap(_start);
                Pass(10);
            }
            Await(() => view.Runner.Match.GetState().IsMatchRunning() && Find("Pause") != null);
            // Drops what beginning the battle has cost, so that the lines of the end hold just
            // what came after it.
            Compare();
            if (!RunningBattle.LeadsHeroes!()) _faults.Add($"{mode}: no key leads heroes");
            if (end == nameof(BattleEndReason.PlayerWon)) TellColours($"{mode}: battle");
            if (end == nameof(BattleEndReason.PlayerWon)) TapSigns<Screen>($"{mode}: battle");
            if (end == nameof(BattleEndReason.PlayerWon) && mode == "Campaign")
            {
                // Tapping the signs can change the speed as well. The loop after it taps on until
                // the speed that Open has set is back.
                TapSigns<KalnGameHud>($"{mode}: display");
                while (Globals.Get().settings.GetGameSpeed() != BattleSpeed.Fastest) Tap("Speed");
            }
            if (end == nameof(BattleEndReason.PlayerWon) && mode is ("CampaignEvent" or "LinearHeroEvent" or "MachinesOfWar")) TapSigns<KalnGameHud>($"{mode}: display", "Chip");
            if (end == Opened)
            {
                // Enemies may come some frames after the start, and the blow needs one as its
                // target.
                Await(() => view.GameViews.GetAllUnitViews().Any(it => !it.IsFriend));
                Strike(view, view.GameViews.GetAllUnitViews().First(it => it.IsFriend), view.GameViews.GetAllUnitViews().First(it => !it.IsFriend));
                Pass(10);
                Tell($"{mode}: {Opened}, told");
            }
            if (end is GivenUp or Opened)
            {
                // Has to close the pause menu again, because the next line opens it anew.
                if (mode == "Campaign") AskWithoutEnergy();
                Tap("Pause");
                Pass(10);
                Tell($"{mode}: pause{(end == Opened ? " with a prize" : "")}");
                // Beginning anew builds another view and leaves its pause menu open, so the tap on
                // giving up that follows meets the new battle.
                if (Find(Anew) != null) view = BeginAnew(mode);
                Tap(GiveUp);
                Pass(10);
                // Some modes ask whether the player is sure, and there the same button has to be
                // tapped again.
                if (Find(GiveUp) != null) Tap(GiveUp);
            }
            else
            {
                if (mode == "MachinesOfWar" && end == nameof(BattleEndReason.PlayerWon)) UseMachine(view);
                // Whoever wins when the event is over.
                if (end == TooLate)
                {
                    // One minute before the server's time is enough to make each event over. The
                    // Compare after it keeps the changed times out of the told result.
                    foreach (var it in _player.Data.liveEvents.liveEvents) it.activeTimeSlot = it.activeTimeSlot with { end = TimeManager.ServerTimeUtc().AddMinutes(-1) };
                    Compare();
                }
                // For TooLate the battle itself is won; just the event has run out.
                End(view, end == TooLate ? BattleEndReason.PlayerWon : Enum.Parse<BattleEndReason>(end));
            }
            Pass(40);
            // The name is kept for the next pass, where Leave uses it to tell where the button of
            // this screen leads.
            Tell(told = $"{mode}: {end}", Compare());
            if (RunningBattle.IsActive && end is nameof(BattleEndReason.PlayerWon) or nameof(BattleEndReason.EnemyWon)) TellColours(told);
            if (end is nameof(BattleEndReason.PlayerWon) or nameof(BattleEndReason.EnemyWon)) TapSigns<Screen>(told);
            // An open battle would be taken for one that was broken off at the next start, so each
            // end has to close it.
            if (P.BattleReconciliationProgression.IsBattleOpen) _faults.Add($"{mode}: {end}: the battle is still open, and the next start would report it as left");
            if (RunningBattle.LeadsHeroes!()) _faults.Add($"{mode}: {end}: keys still lead heroes, and reach no button");
            // Fetched at once, as the ends that follow fight battles of their own.
            if (end == nameof(BattleEndReason.PlayerWon)) won = LastBattleReplay.Get();
        }
        Leave();
        if (mode is "Campaign" or "GuildBoss") Watch(mode, won!);
        if (mode is not ("RefusedWar" or "Mirror"))
        {
            foreach (var (it, time) in events) it.activeTimeSlot = time;
            Leave();
            CloseWindow(mode);
        }
        Assert.True(_faults.Count == 0, string.Join('\n', _faults));
    }

    /// <summary>Others may fight there at once, and the next start of the game tells nothing of it.</summary>
    [Fact]
    public void WhoeverDoesNotWaitForTheServerGivesUpTheAttackThatItWasAskedFor()
    {
        Open("GuildWars", null);
        MadeUpServer server = new() { Mood = ServerMood.IsSilent };
        _player.Services.webSender.Line = server.Stand;
        Begin("GuildWars");
        Await(() => Find("Pause") != null);
        Assert.Equal((true, true), (IsAttacked(), P.BattleReconciliationProgression.IsBattleOpen));
        Tap("Pause");
        // The first tap asks and the second confirms. Tap waits for the button, so nothing has to
        // be timed here.
        for (var i = 0; i < 2; i++) Tap(GiveUp);
        Tap(_refused);
        // Both must be given back while the server is still silent; its answer comes only after
        // the mood changes below.
        Assert.Equal((false, false), (IsAttacked(), P.BattleReconciliationProgression.IsBattleOpen));
        // The server hears of both, one after the other.
        server.Mood = ServerMood.Answers;
        Await(() => Find(_goOn) != null);
        Assert.Contains(Diary.Look(), it => it.Entry == "GuildWars_BES_NoScore");
        Assert.Empty(_faults);

        // Searches the slots of the enemy's zones for an encounter that carries this player's id.
        bool IsAttacked() => P.GuildWarPhaseProgression.GetTeamData(FrontLineAffiliation.Enemy)!.defendingFrontline.GetAllWarZones()
            .SelectMany(zone => zone.GetParts()).SelectMany(part => part.warZoneSlots!).Any(slot => slot.activeEncounter?.userId == _player.Services.GetUserId());
    }

    /// <summary>What the battle has brought or cost is the same as for somebody who gives it up, or waits for its end.</summary>
    private void CloseWindow(string mode)
    {
        Refill(mode);
        if (mode == "Waves")
        {
            // With the first one it is decided.
            var waves = _content.Config.battles.waves!.tracks[0].tiers[0].battles[1].waves;
            waves.RemoveRange(1, waves.Count - 1);
            Menus.BattleMenus.StartWavesMatch(0, 0, 1);
        }
        else Begin(mode);
        Await(() => Find(_start) != null);
        var view = SceneObject.FindAll<KalnMainView>()[0];
        if (mode == "GuildWars") Deploy(view);
        for (var i = 0; i < 2 && Find(_start) != null; i++)
        {
            Tap(_start);
            Pass(10);
        }
        // The blows below need an enemy, and the views must have caught up before their execution
        // is stopped.
        Await(() => Find("Pause") != null && view.GameViews.GetAllUnitViews().Any(it => !it.IsFriend) && view.GameViews.IsUpToDate);
        Compare();
        // Listed beforehand, since the blows change the units that the view would return.
        var enemies = view.GameViews.GetAllUnitViews().Where(it => !it.IsFriend).ToList();
        // Nothing of the blows is seen any more.
        view.GameViews.StopMessageExecution();
        // Where the fall of the last enemy decides the battle, the whole side is struck; elsewhere
        // one blow shows that the battle had begun in earnest.
        foreach (var enemy in _decided.Contains(mode) ? enemies : enemies.Take(1)) Strike(view, view.GameViews.GetAllUnitViews().First(it => it.IsFriend), enemy);
        var hasQuit = false;
        _world.Quitting += () => hasQuit = true;
        _world.Close();
        // If the world has not quit at once, the player is being asked, and the button to give up
        // then has to close it.
        var isAsked = !hasQuit;
        if (isAsked)
        {
            Pass(10);
            Tap(GiveUp);
        }
        Assert.True(hasQuit);
        var fallen = mode == "MachinesOfWar" ? P.MachinesOfWarEventProgression.GetAvailableUnits(Tier, null).Count(it => it.RemainingHealth == 0) : 0;
        // The name tells which way was taken, for instance "Waves: Closed" or "Waves: Closed after
        // a question". Fallen machine-event units are counted, since they stay away from later
        // battles.
        if (_diary.FindFault($"{mode}: {Closed}{(isAsked ? " after a question" : "")}", [.. fallen > 0 ? (string[])[$"{fallen} fallen"] : [], .. Compare()]) is { } fault) _faults.Add(fault);
        if (P.BattleReconciliationProgression.IsBattleOpen) _faults.Add($"{mode}: {Closed}: the battle is still open");
    }

    private void AskWithoutEnergy()
    {
        var energy = P.staminaProgression.GetCurrentAmount();
        // Takes away exactly what is there, and the same amount is given back at the end, so that
        // the real new beginning can be paid for.
        P.staminaProgression.Cheat_ChangeStamina(-energy);
        Tap("Pause");
        Pass(10);
        Tap(Anew);
        Pass(10);
        Tell("Campaign: anew, without energy");
        Menus.PopupOnTop!.AnimateHide();
        Pass(10);
        Tell("Campaign: anew, read");
        // Closes the pause menu that the popup had covered, as the caller opens it again itself.
        Tap("UI/PauseMenu_Continue");
        P.staminaProgression.Cheat_ChangeStamina(energy);
    }

    private KalnMainView BeginAnew(string mode)
    {
        // The first tap brings a question and the second accepts it. Compare runs after both, so
        // what the new beginning costs is told here and not with the end.
        foreach (var answer in (string[])["asks", "begins"])
        {
            Tap(Anew);
            Pass(10);
            Tell($"{mode}: anew, {answer}", Compare());
        }
        Await(() => Find(_start) != null);
        for (var i = 0; i < 2 && Find(_start) != null; i++)
        {
            Tap(_start);
            Pass(10);
        }
        Await(() => Find("Pause") != null);
        Tap("Pause");
        Pass(10);
        // The view from before belongs to the battle that was abandoned, so the caller has to go
        // on with this one. The pause menu is open when it gets it.
        return SceneObject.FindAll<KalnMainView>()[0];
    }

    /// <summary>Somebody who has won many battles looks at the menus.</summary>
    private void Open(string mode, string? liveEvent, string? folder = null)
    {
        // Chance is fixed before content and player are made, or the recorded lines would differ
        // from run to run.
        Seeds.Repeat(1);
        Art.ArtFamilies.Define();
        var content = _content = GameContent.Load(System.IO.Path.GetDirectoryName(ContentFolder.Of("game"))!);
        // Attached before the game opens, so that errors during the opening count as faults too.
        _world.Logged += (kind, text, _) =>
        {
            if (kind is LogKind.Error or LogKind.Exception or LogKind.Assert) _faults.Add(text);
        };
        if (mode == "GuildWars") content.Global.general.enableGuildWarAt = default;
        _player = new(content, folder);
        // The time has to be set before the battles are won and the guild is joined, as those
        // steps are to happen within the preparation.
        if (mode == "GuildWars") _player.Data.debug.SetTimeTravel(0, _preparation);
        MadeUpPlayer.WinBattles(_player, Battles);
        if (mode != "GuildWars") _player.Services.localBackend!.LeaveCalendar();
        // Nor does it know those that it has told of before.
        foreach (var other in _player.Data.liveEvents.liveEvents.Where(it => mode == "LiveMatch" && it.HasComponent<SyncPvpEventModuleData>()).ToList()) P.LiveEventsProgression.RemoveLiveEvent(other);
        if (liveEvent != null) MadeUpPlayer.BeginLiveEvent(_player, liveEvent);
        // Works on the player's data alone and comes before the application opens, so that the
        // menus start from the finished state.
        Prepare(mode, content);
        KalnApplication.Open(content, _player);
        // Without a limit per frame, how many frames the computer takes for a turn does not depend
        // on the speed of the machine.
        Globals.Get().MaxAITimePerFrame = int.MaxValue;
        // Frames that are so long would look like those of a slow device.
        FpsStabilizer.GetSingleton().Init(0, 1, Placeholder.Of<ITracking>(), Globals.Get().settings);
        Globals.Get().settings.SetGameSpeed(BattleSpeed.Fastest);
        Terms.Start(Diary.Language);
        // The battle tab leads back to the page that was open last, maybe in another test.
        Menus.navigation.SaveCampaignAsLastOpenBattleTabScreen();
        Pass(10);
    }

    /// <summary>All of a side fall, but one of the others as well. Where more come, the battle ends nevertheless.</summary>
    private void End(KalnMainView view, BattleEndReason end)
    {
        // Some come with the first turn.
        Await(() => view.GameViews.GetAllUnitViews().Any(it => !it.IsFriend));
        // Both sides are listed once, before anybody falls. For OutOfRounds the player's side
        // counts as the winners, though no loser is struck down then.
        var (own, enemies) = (view.GameViews.GetAllUnitViews().Where(it => it.IsFriend).ToList(), view.GameViews.GetAllUnitViews().Where(it => !it.IsFriend).ToList());
        var (winners, losers) = end == BattleEndReason.EnemyWon ? (enemies, own) : (own, enemies);
        // One of the winners is struck first, so that the result also shows a loss on the winning
        // side.
        Strike(view, losers[0], winners[^1]);
        if (end != BattleEndReason.OutOfRounds)
            foreach (var (i, loser) in losers.Index()) Strike(view, winners[i % Math.Max(1, winners.Count - 1)], loser);
        // Up to 40 frames are given for the battle to end by itself. If it does not, because more
        // enemies are to come or just the rounds were to run out, the cheat ends it with the
        // wanted reason.
        for (var i = 0; i < 40 && !view.IsBattleOver(); i++) Pass(1);
        if (!view.IsBattleOver()) view.GameViews.CheatFinishBattleAction!(end);
    }

    /// <summary>
    /// Goes to the runner as a message and needs neither range nor turn from the caller. The views
    /// show the blow some frames later.
    /// </summary>
    private static void Strike(KalnMainView view, UnitView by, UnitView target) => view.Runner.Apply(new AbilityDamageMessage { CasterId = by.Id, TargetId = target.Id, Damage = 5000, Hits = 1, DamageProfile = DamageProfileType.Physical });

    /// <summary>Whoever may not fight is found at the end of the cards, and says why.</summary>
    private void TapLastCard(string mode)
    {
        // Modes without a list that can be scrolled have nothing to tap here, and no line is told
        // for them.
        if (SceneObject.FindAll<UnitDeploymentHud>() is not [var hud, ..] || hud.GetInChildren<ScrollRect>().FirstOrDefault() is not { ActiveAndEnabled: true } cards) return;
        (var before, cards.NormalizedPosition) = (Diary.Read().ToList(), Vector2.One);
        Pass(3);
        // After scrolling to the end, the last card is the active one that stands farthest to the
        // right on the screen.
        if (cards.GetInChildren<HeroWidget>().Where(it => it.ActiveAndEnabled).MaxBy(it => it.RectTransform.OnScreen().X) is not { } last) return;
        foreach (var what in (string[])["last card", "last card again"])
        {
            EventRouter.TapAt(last.RectTransform.OnScreen().Center);
            Pass(3);
            // Both taps are compared with what was there before scrolling, so the second tells its
            // whole effect and not merely the difference from the first.
            if (_diary.FindFault($"{mode}: deployment, {what}", Diary.Except(Diary.Read(), before)) is { } fault) _faults.Add(fault);
        }
    }

    /// <summary>Taken up and put back, then let go of and placed by its card.</summary>
    private void PlaceMachine(KalnMainView view)
    {
        Vector3 platform = view.GameViews.GetMachineOfWarPlatform(TeamId.Team1_Default)!.GetPosition(), hero = view.GameViews.GetPlaceholderUnitViews().First().Position, ground = view.GameViews.GetAllUnitViews().First(it => !it.IsFriend).Position;
        // The order of touches is the test: a repeated place is touched again while the machine is
        // taken up or has just been put back. Each touch is told under its number.
        Look("platform", platform, platform, platform, ground, platform, hero, hero, platform);
        // Without a visible card for a machine the rest is left out, and its lines are not told.
        if (SceneObject.FindAll<HeroWidget>().FirstOrDefault(it => it.ActiveAndEnabled && it.UnitModel?.IsMachineOfWar() == true) is not { } card) return;
        foreach (var tap in (string[])["card", "card again"])
        {
            EventRouter.TapAt(card.RectTransform.OnScreen().Center);
            Pass(3);
            Tell($"MachinesOfWar: machine, {tap}");
        }
        Look("from its card", platform, platform, ground);
    }

    /// <summary>
    /// Numbers start at 1, so the third touch of the first series is "MachinesOfWar: machine,
    /// platform 3".
    /// </summary>
    private void Look(string when, params ReadOnlySpan<Vector3> places)
    {
        for (var i = 0; i < places.Length; i++)
        {
            Touch(places[i]);
            Tell($"MachinesOfWar: machine, {when} {i + 1}");
        }
    }

    /// <summary>It has no place on the board, and is touched beside it.</summary>
    private void UseMachine(KalnMainView view)
    {
        var (machine, hero) = (view.GameViews.GetAllMachineViews().Single(it => it.IsFriend).Position, view.GameViews.GetAllUnitViews().First(it => it.IsFriend).Position);
        // The free tile nearest to the hero serves as empty ground, so that a touch there hits no
        // unit.
        var ground = view.GameViews.GetAllTiles().Where(it => !it.HasUnitId()).MinBy(it => Vector3.Distance(it.Position, hero))!.Position;
        // Touches before the ability is chosen. The same places are touched again after the shot,
        // so that the two series can be compared.
        Look("instead of it", machine, machine, machine, hero, machine, ground);
        Touch(machine);
        Tell("MachinesOfWar: machine");
        EventRouter.TapAt(SceneObject.FindAll<KalnAbilitySelectionHud>().Single().Buttons[0].RectTransform.OnScreen().Center);
        Pass(3);
        Tell("MachinesOfWar: machine's ability");
        var enemy = view.GameViews.GetAllUnitViews().First(it => !it.IsFriend);
        // The ability needs two touches on the same enemy: the first aims and the second fires.
        foreach (var tap in (string[])["aimed", "fires"])
        {
            Touch(enemy.Position);
            Tell($"MachinesOfWar: machine {tap}");
        }
        Pass(20);
        Look("after it", machine, machine, machine, hero, machine, ground, machine, enemy.Position);
    }

    /// <summary>
    /// Start and end are the same, so Drag leaves out the moves and a plain touch remains.
    /// </summary>
    private void Touch(Vector3 place) => Drag(OnScreen(place), OnScreen(place));

    private void Drag(Vector2 from, Vector2 to)
    {
        // From (0, 0) to (100, 0) the finger begins at 0, moves to 50 and to 100, and ends at 100.
        // Two frames pass after each phase, so the input is handled before the next one comes.
        foreach (var (phase, at) in ((TouchPhase, Vector2)[])[(TouchPhase.Began, from), .. from == to ? ((TouchPhase, Vector2)[])[] : [(TouchPhase.Moved, (from + to) / 2), (TouchPhase.Moved, to)], (TouchPhase.Ended, to)])
        {
            Devices.Simulate(new Finger(0, at, phase));
            Pass(2);
        }
    }

    /// <summary>
    /// The pattern only gives the projected point a name within the expression, and its depth is
    /// dropped.
    /// </summary>
    private static Vector2 OnScreen(Vector3 place) => SceneObject.FindAll<Camera>().First(it => it.SceneObject.Tag == "MainCamera").WorldToScreen(place) is var at ? new(at.X, at.Y) : default;

    /// <summary>A battle that was won is watched.</summary>
    private void Watch(string mode, Replay replay)
    {
        Assert.True(Menus.BattleMenus.StartUserReplayMatch(replay));
        Await(() => Find("PlayPause") != null);
        Tell($"{mode}: replay");
        var view = SceneObject.FindAll<KalnMainView>()[0];
        // Pairs the id of each enemy with the level that its view shows in the replay.
        var levels = view.GameViews.GetAllUnitViews().Where(it => !it.IsFriend).Select(it => (view.Runner.Match.GetState().Get(it.Id)!.GetUnitId(), it.UnitModel.GetLevel())).ToList();
        Assert.Equal(levels.Select(it => P.UnitProgression.GetUnitOfAnyKind(it.Item1).GetLevel()), levels.Select(it => it.Item2));
        // If the enemies were all of level 1, the comparison above would hold even if levels were
        // lost in the replay.
        if (mode == "Campaign") Assert.Contains(levels, it => it.Item2 > 1);
        Tap("PlayPause");
        Tell($"{mode}: replay plays");
        foreach (var button in (string[])["PlayPause", "NextStep"])
        {
            Tap(button);
            Tell($"{mode}: replay, {button}");
        }
        Tap("Pause");
        Tell($"{mode}: replay pauses");
        // Nothing is lost by it.
        Assert.False(World.Current.AskBeforeClosing!());
    }

    /// <summary>What each sign of a screen tells when it is tapped. Of many that are alike two are enough.</summary>
    private void TapSigns<T>(string name, string? only = null) where T : Behaviour
    {
        // Read once before the first tap, so that each sign is compared with the untouched screen.
        var (before, isFighting) = (Diary.Read().ToList(), RunningBattle.IsActive);
        // Buttons on hero cards and those that lead away are left out. The rest are grouped by
        // name: of five that are called alike, two are tapped.
        var signs = SceneObject.FindAll<Button>().Where(it => it.GetInParents<T>() != null && it.GetInParents<HeroWidget>() == null && !_leading.Contains(it.SceneObject.Name) && (only == null || it.SceneObject.Name == only)).GroupBy(it => it.SceneObject.Name).SelectMany(it => it.Take(2));
        foreach (var (i, sign) in signs.ToList().Index())
        {
            // An earlier tap may have removed or covered a sign, or have begun or ended a battle.
            // Skipped signs keep their number, so the names of those after them do not shift.
            if (RunningBattle.IsActive != isFighting || sign == null || !sign.ActiveAndEnabled || !IsReached(sign)) continue;
            EventRouter.TapAt(sign.RectTransform.OnScreen().Center);
            Pass(3);
            if (_diary.FindFault($"{name}, {i + 1:00} {Diary.End(sign.SceneObject.Name)}", Diary.Except(Diary.Read(), before)) is { } fault) _faults.Add(fault);
            Menus.TooltipManager.HideCurrentTooltips(true);
            // A popup of type T is the screen being examined and stays open. Others were opened by
            // the tap and are closed before the next one.
            if (Menus.PopupOnTop is not { } popup || popup.GetType() == typeof(T)) continue;
            popup.AnimateHide();
            Pass(5);
        }
    }

    /// <param name="told">The end from which its own button leads on. Nobody else presses it.</param>
    private void Leave(string? told = null)
    {
        if (told != null && Find(_goOn) != null)
        {
            Tap(_goOn);
            Pass(10);
            Tell($"{told}, left", Compare());
        }
        // Whoever is still in the battle or at its result is taken out directly, so afterwards no
        // battle is running, whatever the end looked like.
        if (RunningBattle.IsActive) SceneObject.FindAll<KalnMainView>()[0].EndBattleAndGoToMeta();
        Pass(10);
    }

    private void Refill(string mode)
    {
        // Modes that are not listed get nothing, as their battles can be begun without it.
        switch (mode)
        {
            case "Waves": P.WavesProgression.CheatRefillBattleTokens(); break;
            case "TreasureBeach": P.TreasureBeachProgression.GetBattleTokenProgression().Add(3); break;
            case "GuildBoss": P.guildBossProgression.BattleTokens.Add(3); break;
            case "Survival": P.LiveEventsSurvivalModuleProgression.GetStaminaProgression(P.SeasonalEventProgression.GetLiveEventId()!.Value)!.Add(1); break;
            case "MachinesOfWar":
                // A battle that was won leads to a gift, and the fallen stay away until the next run.
                if (P.MachinesOfWarEventProgression.IsRunStarted(Tier)) P.MachinesOfWarEventProgression.EndRun();
                P.MachinesOfWarEventProgression.StartRun(Tier, null);
                // Lets the services answer before the new run is used.
                _player.Services.Settle();
                break;
        }
    }

    private void Prepare(string mode, GameContent content)
    {
        switch (mode)
        {
            case "GuildBoss": MadeUpPlayer.JoinGuild(_player); break;
            case "RefusedWar": MadeUpWar.Begin(_player, content); break;
            case "GuildWars":
                MadeUpPlayer.JoinGuild(_player);
                // A zone can be claimed in the preparation, and attacks belong to the war itself.
                // So time goes first to the one phase and then, three days on, to the other.
                var preparation = P.GuildWarPreparationPhaseProgression;
                PassTo(_preparation.AddMinutes(2), preparation.IsPreparationPhaseActive);
                // Takes the first zone of the player's side whose second part is still free. The
                // claim has to be settled before time jumps on.
                preparation.ClaimWarZone(preparation.GetTeamData(FrontLineAffiliation.Friendly)!.defendingFrontline.GetAllWarZones().First(it => !it.zonePart2!.IsOccupied()).zoneId!, 1, _ => { });
                _player.Services.Settle();
                PassTo(_preparation.AddDays(3), P.GuildWarPhaseProgression.IsGuildWarActive);
                break;
            case "CampaignEvent": P.CampaignEventProgression.SelectCampaignEvent(P.CampaignEventProgression.GetSelectableCampaigns()[0], null); break;
            case "MachinesOfWar":
                P.MachinesOfWarEventProgression.SelectUnit(P.MachinesOfWarEventProgression.GetSelectableUnits()[0].unitId!, null);
                break;
        }
        _player.Services.Settle();
    }

    private void PassTo(DateTime time, Func<bool> isThere)
    {
        _player.Data.debug.SetTimeTravel(0, time);
        // A phase may need several updates after the jump, each with an answer from the services.
        // If it has not come after 200 rounds, the assertion fails here and not somewhere in a
        // battle.
        for (var i = 0; i < Patience && !isThere(); i++)
        {
            _player.Update();
            _player.Services.Settle();
        }
        Assert.True(isThere());
    }

    /// <summary>Nobody stands there before the player has chosen.</summary>
    private void Deploy(KalnMainView view)
    {
        var hud = SceneObject.FindAll<UnitDeploymentHud>().Single();
        var spent = P.GuildWarPhaseProgression.GetExhaustedUnits();
        // Heroes exhausted by earlier attacks cannot be placed, so their cards are left out.
        var cards = SceneObject.FindAll<HeroWidget>().Where(it => it.ActiveAndEnabled && it.UnitModel?.UnitId.ToConfigId() is { } id && !spent.Contains(id)).ToList();
        // At most two heroes are placed, fewer if there are fewer cards. The pairs are listed
        // first, because placing a hero changes what the queries find.
        foreach (var (at, card) in view.Query.GetSpawnPointCoordinatedForHumanPlayer().Take(2).Zip(cards).ToList())
        {
            hud.HandleOnUnitTapped(card, card.UnitModel!);
            Touch(view.GameViews.GetAllTiles().First(it => it.LogicalPosition == at).Position);
        }
    }

    private void Begin(string mode)
    {
        var battles = Menus.BattleMenus;
        // After the battle before, a lesson has led elsewhere.
        if (mode != "Friendly") Menus.WayFromBattle = () => _faults.Add($"{mode}: leads to where another battle began");
        switch (mode)
        {
            case "Campaign": battles.StartCampaignMatch(P.campaignProgressions.GetFunnelCampaign().CampaignId, 3, CampaignType.Standard); break;
            case "Mirror":
                var mirror = P.campaignProgressions.IterateOverAllCampaigns().First(it => it.CampaignType == CampaignType.Mirror);
                // Looks through the first 15 battles for one that demands certain heroes, as this
                // is what the mode is here to show.
                battles.StartCampaignMatch(mirror.CampaignId, Enumerable.Range(0, 15).First(it => mirror.GetBattleRestrictions(it).RequiredUnits is { Count: > 0 }), CampaignType.Mirror);
                break;
            case "Waves": battles.StartWavesMatch(0, 0, 0); break;
            case "TreasureBeach": battles.StartTreasureBeachMatch(0, 0, 0); break;
            case "GuildBoss": battles.StartGuildBossMatch(P.guildBossProgression.GetCurrentBossEncounter()!); break;
            case "GuildWars" or "RefusedWar":
                var war = P.GuildWarPhaseProgression;
                // Goes through zone, part and slot, with 2 × 5 = 10 slots in each zone, and takes
                // the first one that may be attacked. First throws if there is none.
                var (zone, part, slot) = war.GetTeamData(FrontLineAffiliation.Enemy)!.defendingFrontline.GetAllWarZones()
                    .SelectMany(zone => Enumerable.Range(0, 2).SelectMany(part => Enumerable.Range(0, 5).Select(slot => (zone.zoneId!, part, slot)))).First(it => war.CanStartGuildWarsBattle(it.Item1, it.part, it.slot) is YesCanStartGuildWarsBattle
                        // In the one that goes on others have fought as well.
                        && (mode == "RefusedWar" || war.GetWarZoneSlot(it.Item1, it.part, it.slot)!.defendingUnits!.TrueForAll(unit => !unit.IsDefeated())));
                battles.StartGuildWarsMatch(GuildWarsAttack.Create(P, zone, part, slot)!);
                break;
            case "LegendaryEvent": battles.StartLegendaryEventMatch(P.LegendaryEventProgression.GetEncountersForLane(1)[0]); break;
            case "LinearHeroEvent": battles.StartLinearHeroEventMatch(P.LinearHeroEventProgression.GetTiers()[0].GetEncounters()[0]); break;
            case "Survival":
                P.SeasonalEventProgression.StartCurrentLiveEventIfNecessary();
                Menus.viewCommandExecutor.StartLiveEventSurvivalBattle(P.SeasonalEventProgression.GetLiveEventId(), null, null);
                break;
            case "MachinesOfWar":
                var machines = P.MachinesOfWarEventProgression;
                // Prefers a node that is available, then the battle that is already under way, and
                // node 0 if there is neither.
                battles.StartMachinesOfWarEventMatch(new ShowMachinesOfWarEventBattlePreviewPopupCommand(Menus).CreateBattleData(Tier, machines.GetAllMapNodes(Tier).Find(it => machines.GetNodeState(it.NodeIndex) == MachineOfWarMapNodeState.Available)?.NodeIndex ?? machines.GetCurrentBattleIndex(Tier) ?? 0)!);
                break;
            case "CampaignEvent":
                // The map shows first what the last battle has changed.
                for (var i = 0; i < Patience && Find(Fight) == null; i++)
                {
                    if (Find("UI/RewardPopup_Continue") is { } next) EventRouter.TapAt(next.RectTransform.OnScreen().Center);
                    new ShowCampaignEventBattlePreviewPopupCommand(Menus).Execute(P.CampaignEventProgression.GetBattles(CampaignEventDifficultyMode.Standard, null).Values.First(it => it.State.IsUnlocked), _ => { }, () => { }, null, null, null);
                    Pass(5);
                }
                Tap(Fight);
                break;
            case "Pvp":
                // The task is not awaited; Settle lets the pending answers arrive, and after it
                // the opponents can be read.
                _ = P.pvpProgression.RefreshPvpDataAsync();
                _player.Services.Settle();
                battles.StartPvpMatch(new(P.pvpProgression.GetLatestOpponents()![0], 0, P.pvpProgression.GetCurrentSeason()!.GetSeasonNumber()));
                break;
            case "Friendly":
                _ = P.pvpProgression.RefreshPvpDataAsync();
                _player.Services.Settle();
                P.FriendlyMatchProgression.GenerateFriendlyMatchConfig(P.pvpProgression.GetLatestOpponents()![0].opponent.userId!, battles.StartFriendlyMatch, () => Assert.Fail("There is nobody to meet."));
                // The match is generated by a request, so the callback that starts it runs while
                // this settles.
                _player.Services.Settle();
                break;
            // A new mode needs a case here, and where necessary one in Refill and Prepare too.
            default: throw new NotSupportedException(mode);
        }
    }

    private void Tell(string name, IEnumerable<string>? changes = null, bool mayMove = false)
    {
        // What the menus say is told by their own diary.
        IEnumerable<string> seen = RunningBattle.IsActive ? Diary.Read(withSettings: name == "Campaign: pause") : [Menus.PageOnTop is { } page ? page.GetType().Name : DescribeCovered()];
        if (_diary.FindFault(name, [.. seen, .. changes ?? []], mayMove) is { } fault) _faults.Add(fault);
    }

    private static string DescribeCovered()
    {
        // Pages come first and whatever lies over them follows "below". The second group is
        // sorted, so the order in which screens were opened does not matter.
        var open = SceneObject.FindAll<Screen>().Where(it => it.ActiveAndEnabled && !it.IsHidden()).ToLookup(it => it is PageScreen);
        return $"{string.Join(", ", open[true].Select(it => it.GetType().Name))} below {string.Join(", ", open[false].Where(it => it is not (MainNavigationMenu or NotificationView)).Select(it => it.GetType().Name).Order(StringComparer.Ordinal))}";
    }

    /// <summary>But for what glows and fades all the time.</summary>
    private void TellColours(string name)
    {
        // Sorted, so that the order of the objects in the scene does not matter. White entries are
        // left out.
        if (_colours.FindFault(name, Diary.LookAtColours().Select(it => it.Entry).Where(it => !it.StartsWith("White ", StringComparison.Ordinal)).Order(StringComparer.Ordinal)) is { } fault) _faults.Add(fault);
    }

    /// <summary>What the player has now that was not there before. Events are told by their names, numbers by how much they have changed.</summary>
    private List<string> Compare()
    {
        Dictionary<string, string> now = [];
        // Breaks each remaining field of the player's data into its single values, keyed by path.
        // Ids that are unique to a run become "ID", since they would differ each time.
        foreach (var part in typeof(UserProgressionData).GetFields().Where(it => !_left.Contains(it.Name)))
            if (part.GetValue(_player.Data) is { } value)
                foreach (var leaf in JToken.Parse(SavedDataJson.Serialize(value)).SelectTokens("$..*").OfType<JValue>().Where(it => !it.Path.Contains("HonorYourHeroes", StringComparison.Ordinal) && !it.Path.Contains("activityLogs", StringComparison.Ordinal)))
                    now[$"{part.Name}.{Event().Replace(leaf.Path, it => _player.Data.liveEvents.liveEvents[int.Parse(it.Groups[1].Value, CultureInfo.InvariantCulture)].liveEventId.GetStringValue()!.Split('_')[0])}"] = leaf.ToString(CultureInfo.InvariantCulture) is var text && Guid.TryParse(text, out _) ? "ID" : text;
        // A number that went from 100 to 130 is told as "+30", and one that was not there before
        // counts from 0. Other values are told as they are now. Keys that have vanished are not
        // told.
        var changes = now.Where(it => _known.GetValueOrDefault(it.Key) != it.Value).OrderBy(it => it.Key, StringComparer.Ordinal)
            .Select(it => long.TryParse(it.Value, out var number) && long.TryParse(_known.GetValueOrDefault(it.Key, "0"), out var old) ? $"{it.Key} {number - old:+0;-0}" : $"{it.Key} {it.Value}").ToList();
        // Moves the starting point, so each call tells only what happened since the one before.
        _known = now;
        return changes;
    }

    private void Pass(int frames)
    {
        // Frames spent on loading do not count towards the number asked for, so slow loading does
        // not shorten what a test waits for.
        Beside.Wait(() => !Loader.IsLoading(), () => _world.Step(Frame));
        for (var i = 0; i < frames; i++) _world.Step(Frame);
    }

    private void Await(Func<bool> isThere)
    {
        // The condition is checked before a frame passes, so nothing moves if it already holds.
        // Otherwise a lesson or reward in the way is tapped before the next look.
        for (var i = 0; i < Patience && !isThere(); i++)
        {
            // Whoever explains something has been heard before, and what was won has been seen.
            if (Find("UI/Tutorial_Skip", "UI/RewardPopup_Continue") is { } next) EventRouter.TapAt(next.RectTransform.OnScreen().Center);
            Pass(3);
        }
        // The failure message lists what can be read on the screen, which usually shows where the
        // test got stuck.
        Assert.True(isThere(), string.Join(", ", Diary.Read()));
    }

    /// <summary>Only where a finger reaches it.</summary>
    private static Button? Find(params string[] names) => SceneObject.FindAll<Button>().FirstOrDefault(it => names.Contains(it.SceneObject.Name) && it.ActiveAndEnabled && it.Interactable && IsReached(it));

    /// <summary>
    /// The topmost hit at the button's centre must belong to the button itself. One that is
    /// covered, or whose centre lies where nothing is hit, does not count.
    /// </summary>
    private static bool IsReached(Button it) => EventRouter.RaycastAll(it.RectTransform.OnScreen().Center) is [var top, ..] && top.SceneObject.GetInParents<Button>() == it;

    private void Tap(params string[] names)
    {
        // No frame passes between this wait and the second search, so the button is still there.
        // Four frames after the tap let its effect begin.
        Await(() => Find(names) != null);
        EventRouter.TapAt(Find(names)!.RectTransform.OnScreen().Center);
        Pass(4);
    }

    /// <summary>
    /// Matches the start of paths such as "liveEvents[2].components[0]". Compare puts the event's
    /// name up to its first underscore in that place, so the key does not depend on the order of
    /// the events.
    /// </summary>
    [GeneratedRegex(@"^liveEvents\[(\d+)\]\.components\[\d+\]")] private static partial Regex Event();
}
