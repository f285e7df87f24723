using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// Plays the game as a person does: it taps the controls that are proposed, or those that it has tapped least. It also swipes through lists and goes back. The computer fights the battles. Programs tell the bot its goals; it remembers its taps from one to the next, also when the game is restarted.
/// </summary>
public sealed class AutoBot(int seed)
{
    public const float Frame = 1 / 30f;

    /// <summary>Numbers of frames: those between two taps, and the longest that the bot waits for a control, for the end of a battle and within steps.</summary>
    private const int Pause = 12, PauseAfterPopup = 60, PauseBeforeCheat = 135, Patience = 1800, LongestBattle = 60_000, LongestStep = 900;
    private const int MostTapsBetweenBattles = 1000, TapsOfAVisit = 150, TapsBeforeAnotherTry = 40, LinesToTell = 12, SwipeSteps = 5;
    private const float SwipeShare = 0.3f;
    private const string Swipe = "swipe ", BackKey = "the back key", WayTo = "the way to ", QuitButton = "UI/QuitGamePopup_QuitButton", Tabs = "/UI/Tabs_", BattleTab = "UI/Tabs_Battle";
    private const string LeaveButton = "UI/PauseMenu_Surrender";

    private static readonly TimeSpan _pauseBetweenVisits = TimeSpan.FromHours(8);

    private readonly Random _dice = new(seed);
    private readonly Dictionary<string, int> _taps = [];
    private readonly List<string> _lines = [], _results = [];
    private readonly Queue<Finger> _gesture = [];
    private readonly SortedSet<string> _missing = new(StringComparer.Ordinal);
    /// <summary>The pages that the bot has not opened yet.</summary>
    private SortedSet<ScreenType>? _unseen;
    private readonly Queue<AutoBotSequence> _sequences = [];
    /// <summary>The runner of the current battle. The view can't tell battles apart, as a repeated one has the same.</summary>
    private KalnRunner? _battle;
    private int _battles, _begun, _ended, _battleBegan, _sinceBattle, _next, _lastTap, _before;
    private AutoBotSequence? _sequence;
    private int _tapsOfSequence, _tapsAtBattle, _endedBefore, _others;

    /// <summary>Whether the battle belongs to another mode than those of the sequence.</summary>
    private bool _isOther;
    private long? _countBefore;
    private bool _isThere, _isPlaying, _hasChest;
    private IEnumerator<AutoBotWait>? _steps;
    private AutoBotWait? _wait;
    private int _stepBegan;

    /// <summary>The number of frames since the bot began to play, in all games together.</summary>
    public int Frames { get; private set; }

    /// <summary>How much later the player comes back when no battle can be started, mostly for lack of energy.</summary>
    public TimeSpan Away { get; private set; }

    /// <summary>The first failure in the current program, with the bot's last actions; null without one.</summary>
    public string? Fault { get; private set; }
    public bool IsDone => Fault != null || _sequence == null;

    /// <summary>Whether the bot waits for an answer or an event.</summary>
    public bool IsWaiting => _wait != null;

    /// <summary>Whether the bot's battles end with a victory soon after they have begun.</summary>
    public bool CheatWin { private get; init; }

    /// <summary>The bot's actions in the current program, with the events that it met.</summary>
    public IReadOnlyList<string> Lines => _lines;

    /// <param name="battles">The number of battles for the sequences that are about battles.</param>
    public void Begin(AutoBotProgram program, int battles)
    {
        (Fault, _battles) = (null, battles);
        MemoryProfilingUtils.ResetLoopCount();
        _lines.Clear();
        _sequences.Clear();
        foreach (var sequence in program.Sequences)
            for (var left = sequence is { IsFought: true, Steps: not null } ? battles : 1; left > 0; left--) _sequences.Enqueue(sequence);
        GoOn();
    }

    /// <summary>Drops the failure and starts the next sequence.</summary>
    public void Forgive()
    {
        Fault = null;
        GoOn();
    }

    /// <summary>Continues the program in this world, whose game has to be running already.</summary>
    public void Enter(World world)
    {
        if (Frames > 0) Note("the game starts anew");
        Rest();
        // A battle that was left with the game does not count.
        (_battle, _begun, _next, _lastTap) = (null, _ended, Frames, Frames);
        (_isThere, _countBefore, _steps, _wait) = (false, null, null, null);
        _gesture.Clear();
        _isPlaying = true;
        KalnViewLogger.SetCustomKey(KalnLoggerCustomKey.AutoBot, "true");
        KalnViewLogger.SetCustomKey(KalnLoggerCustomKey.MemoryUsed, $"{Performance.GetProcessMb()}");
        world.Logged += (kind, text, stack) =>
        {
            if (!_isPlaying) return;
            if (kind is LogKind.Error or LogKind.Exception or LogKind.Assert) Fail($"{text}\n{stack}");
            else if (kind == LogKind.Warning && text.EndsWith(" is not there yet", StringComparison.Ordinal)) _missing.Add(text.Split(' ')[^5]);
            else if (kind == LogKind.Warning) Note(text);
        };
        // The bot can't go on after the game was left.
        world.Quitting += () =>
        {
            if (!IsDone && _isPlaying) Fail("the game was left");
        };
    }

    /// <summary>Has to be called in place of <see cref="EndFrame"/> while a person plays, so that this time does not count.</summary>
    public void Rest() => _before = Frames - Clock.Frame;

    /// <summary>Stops playing in this game at once. Errors at its end are ignored.</summary>
    public void Leave() => _isPlaying = false;

    public string Report() =>
        string.Concat(_results.Select(it => it + '\n'))
        + $"{_ended} battles and {_taps.Values.Sum()} taps on {_taps.Count} things in {Frames} frames\nnever opened: {string.Join(", ", _unseen ?? [])}"
        + (_missing.Count == 0 ? "" : $"\nnobody has built: {string.Join(", ", _missing)}");

    public void EndFrame()
    {
        Frames = _before + Clock.Frame;
        if (IsDone) return;
        if (_gesture.TryDequeue(out var finger)) Devices.Simulate(finger);
        if (Frames < _next) return;
        _next = Frames + Pause;
        var menus = Globals.Get().menuSystems;
        (_unseen ??= new(menus.navigation.Pages)).Remove(menus.navigation.GetCurrentScreen());
        if (IsFighting() || _sequence!.IsLed && IsClearingWay(menus)) return;
        var found = Reach.Controls();
        found.RemoveAll(it => it.Name.EndsWith(QuitButton, StringComparison.Ordinal) || it.Name.EndsWith(VersionLines.VersionLabel, StringComparison.Ordinal)
            || it.Name.Contains(DebugElement.Danger, StringComparison.Ordinal));
        if (found.Count == 0)
        {
            Await("anything to tap", _lastTap, Patience);
            return;
        }
        // The battle tab can only be tapped if nothing covers the page.
        var isFree = _sequence!.IsLed || found.Exists(it => it.Name.EndsWith(BattleTab, StringComparison.Ordinal));
        if (isFree && _sequence.IsOpen?.Invoke(Globals.Get().userProgression!) == false)
        {
            Note($"closed: {_sequence.Name}");
            _results.Add($"closed: {_sequence.Name}");
            GoOn();
            return;
        }
        if (isFree && _sequence!.Steps is { } steps && !TakeSteps(steps)) return;
        if (isFree && IsOver())
        {
            GoOn();
            return;
        }
        found.AddRange(Reach.Lists().Select(it => it with { Name = Swipe + it.Name }));
        // On the first page the back key would ask whether to leave the game.
        if (!menus.home.IsInstantiated() || !menus.BackButtonManager.IsTopMostElement(menus.home.Get()!)) found.Add(new(BackKey, default));
        found.AddRange(Reach.PlacesForHero());
        if (_battle != null && SceneObject.FindAll<KalnMainView>().FirstOrDefault() is { } view && view.Runner == _battle && !view.IsBattleOver()) found.AddRange(Reach.Tiles(view.GameViews));
        if (_sequence!.Open is not { } open)
        {
            if (isFree) found.AddRange(AutoBotProgram.Places.Where(it => it.IsOpen?.Invoke(Globals.Get().userProgression!) != false).Select(it => new Touchable(WayTo + it.Name, default)));
        }
        else if (_isThere) found.RemoveAll(it => it.Name.Contains(Tabs, StringComparison.Ordinal));
        else if (isFree)
        {
            Note(WayTo + _sequence.Name);
            _isThere = true;
            // Energy is refilled, as raids may need any number of tries.
            if (_sequence.NeedsEnergy && Globals.Get().gameServices.IsBelieved)
            {
                QMLogger.LogDebug("[AutoBot] Not enough energy, refilling");
                Globals.Get().userProgression.staminaProgression.Cheat_RefillStamina();
            }
            open(menus.viewCommandExecutor);
            return;
        }
        // On the way to another page, half of the taps go back to close the pages in between. Recordings are left by a button, as the back key only opens and closes their menu.
        if (_sequence.Open != null && !_isThere && _dice.Next(2) == 0 && found.Exists(it => it.Name == BackKey))
            Tap(IsWatching(SceneObject.FindAll<KalnMainView>().FirstOrDefault()) && found.Find(it => it.Name.EndsWith(LeaveButton, StringComparison.Ordinal)) is { Name: not null } leave ? leave : new(BackKey, default));
        else Tap(Choose(found));
    }

    /// <summary>Closes a chest or a popup over the page, as sequences with steps do not handle them. Returns whether there was one.</summary>
    private bool IsClearingWay(MenuSystems menus)
    {
        if (_hasChest != AutoBotUtils.IsScreenOpened(menus.chestScreen))
        {
            _hasChest = !_hasChest;
            KalnViewLogger.AddBreadcrumb(_hasChest ? "[AutoBot] CollectChestRewards" : "[AutoBot] CollectChestRewardsDone");
        }
        if (_hasChest)
        {
            KalnViewLogger.AddBreadcrumb("[AutoBot] ClickOnScreen");
            AutoBotUtils.TapScreen();
        }
        else if (AutoBotUtils.DismissPopup(menus)) _next = Frames + PauseAfterPopup;
        else return false;
        Await("a way past what lies over the page", _lastTap, Patience);
        return true;
    }

    /// <summary>Returns a control to tap. Half of the taps follow the game's proposals, or the bot would hardly ever get to a battle.</summary>
    private Touchable Choose(List<Touchable> found)
    {
        var proposed = found.FindAll(it => it.IsProposed || !it.IsRefused && _sequence!.IsAbout(it));
        return (proposed.Count > 0 && _dice.Next(2) == 0 ? proposed : found).OrderBy(it => _taps.GetValueOrDefault(it.Name)).ThenBy(_ => _dice.Next()).First();
    }

    private void Tap(Touchable spot)
    {
        _taps[spot.Name] = _taps.GetValueOrDefault(spot.Name) + 1;
        Note(spot.Name);
        if (spot.Name == BackKey) AutoBotUtils.PressBack();
        else if (Array.Find(AutoBotProgram.Places, it => spot.Name == WayTo + it.Name) is { } place) place.Open!(Globals.Get().menuSystems.viewCommandExecutor);
        else
        {
            // The bot swipes down more often than up.
            Vector2 by = new(0, Display.Size.Y * (_dice.Next(3) == 0 ? -SwipeShare : SwipeShare));
            if (spot.Name.StartsWith(Swipe, StringComparison.Ordinal))
            {
                Devices.Simulate(new Finger(0, spot.At, TouchPhase.Began));
                for (var step = 1; step <= SwipeSteps; step++) _gesture.Enqueue(new(0, spot.At + by * step / SwipeSteps, step < SwipeSteps ? TouchPhase.Moved : TouchPhase.Ended));
            }
            else AutoBotUtils.ClickAt(spot.At.X, spot.At.Y);
        }
        _lastTap = Frames;
        if (++_sinceBattle % TapsOfAVisit == 0) Away += _pauseBetweenVisits;
        if (++_tapsOfSequence % TapsBeforeAnotherTry == 0) _isThere = false;
        var most = _sequence!.IsFought ? MostTapsBetweenBattles : _sequence.Counts != null ? _sequence.Taps : int.MaxValue;
        if ((_sequence.IsFought ? _tapsOfSequence - _tapsAtBattle : _tapsOfSequence) > most) Fail($"{_sequence.Name}: it did not come to that in {most} taps{Where()}");
    }

    /// <summary>Whether a battle is being fought. Hands a new battle over to the computer.</summary>
    private bool IsFighting()
    {
        var view = SceneObject.FindAll<KalnMainView>().FirstOrDefault();
        // Recordings are no battles: they are looked at like any other page.
        if (IsWatching(view)) return false;
        if (view?.Runner is { } runner && runner != _battle && runner.Match.GetState().IsMatchRunning())
        {
            EndBattle();
            (_battle, _begun, _battleBegan, _sinceBattle) = (runner, _begun + 1, Frames, 0);
            _isOther = view.Initialization.StartingGameMode is { } mode && _sequence!.Modes is { Length: > 0 } modes && !modes.Contains(mode.BattleGameMode);
            if (!_isOther) _tapsAtBattle = _tapsOfSequence;
            Note($"battle {_begun} begins");
            KalnViewLogger.AddBreadcrumb("[AutoBot] PlayStartedBattle");
        }
        if (view?.Runner is { } fought && fought == _battle && !view.IsBattleOver())
        {
            // While the battle is paused, the bot has to close the menu.
            if (_sinceBattle < _sequence!.TapsInBattle || Globals.Get().menuSystems.IsPopupOpen || SceneObject.FindAll<BattlePauseMenu>().Any(it => it.ActiveAndEnabled)) return false;
            if (CheatWin)
            {
                if (Frames - _battleBegan < PauseBeforeCheat) return true;
                KalnViewLogger.AddBreadcrumb("[AutoBot] Cheat win set to true, cheat winning");
                view.GameViews.CheatFinishBattle(BattleEndReason.PlayerWon);
                return true;
            }
            if (!view.GameViews.IsAutoPlayActive)
            {
                view.GameViews.SetAutoPlayEnabled(true);
                KalnViewLogger.AddBreadcrumb("[AutoBot] AutoPlayEnabled, waiting...");
            }
            AutoBotUtils.TakeFirstOffer();
            _lastTap = Frames;
            Await($"the end of battle {_begun}", _battleBegan, LongestBattle);
            return true;
        }
        // The battle counts as ended after its result was left.
        if (view != null || _ended == _begun) return false;
        EndBattle();
        KalnViewLogger.AddBreadcrumb("[AutoBot] Battle ended after {0} seconds", (Frames - _battleBegan) * Frame);
        return false;
    }

    private void EndBattle()
    {
        if (_ended < _begun && _isOther) _others++;
        _ended = _begun;
    }

    private static bool IsWatching(KalnMainView? view) => view?.Initialization.StartingGameMode is AReplayGameModeSource;

    /// <returns>Whether all steps are done.</returns>
    private bool TakeSteps(Func<UserProgression, IEnumerable<AutoBotWait>> steps)
    {
        _lastTap = Frames;
        try
        {
            if (_steps == null) Note(_sequence!.Name);
            _steps ??= steps(Globals.Get().userProgression!).GetEnumerator();
            while (_wait is not { } wait || wait.IsOver())
            {
                if (!_steps.MoveNext()) return true;
                (_wait, _stepBegan) = (_steps.Current, Frames);
                if (_wait.Value.For != AutoBotUtils.Moment) Note(_wait.Value.For);
                if (_wait.Value.IsResult) _results.Add(_wait.Value.For);
            }
            Await(_wait.Value.For, _stepBegan, LongestStep);
        }
        catch (Exception e)
        {
            Fail($"{_sequence!.Name}: {e}");
        }
        return false;
    }

    private bool IsOver()
    {
        if (_sequence!.Steps != null) return true;
        if (_sequence.IsFought) return _ended - _endedBefore - _others >= _battles;
        if (_sequence.Counts is not { } counts) return _tapsOfSequence >= _sequence.Taps;
        if (_countBefore == null) Give(_sequence);
        var count = counts(Globals.Get().userProgression!);
        return count != (_countBefore ??= count);
    }

    /// <summary>Gives the player the resources that a sequence needs. A server that does not trust the game would not accept them.</summary>
    private static void Give(AutoBotSequence sequence)
    {
        if (!Globals.Get().gameServices.IsBelieved) return;
        var player = Globals.Get().userProgression;
        foreach (var (resource, amount) in sequence.Needs)
        {
            QMLogger.LogDebug($"[AutoBot] Not enough {(resource == ResourceType.raidTicket ? "raid tickets" : resource.ToConfigString())}, cheating {amount}");
            player.resourceProgression.AddResourceLocally(resource, amount, ignoreResourceCap: true);
        }
    }

    private void GoOn()
    {
        _sequence = _sequences.TryDequeue(out var next) ? next : null;
        (_tapsOfSequence, _tapsAtBattle, _sinceBattle, _endedBefore, _others, _countBefore, _isThere) = (0, 0, 0, _ended, 0, null, false);
        (_steps, _wait) = (null, null);
    }

    /// <summary>Fails if the bot has waited too long.</summary>
    private void Await(string what, int since, int longest)
    {
        if (Frames - since > longest) Fail($"waited {longest * Frame:0} s for {what}{Where()}");
    }

    private static string Where()
    {
        var menus = Globals.Get().menuSystems;
        return $", on the page {menus.navigation.GetCurrentScreen()}{(Loader.IsLoading() ? ", while the game loads" : "")}{(RunningBattle.IsActive ? ", in a battle" : "")}{(menus.PopupOnTop is { } popup ? $", below {popup.GetType().Name}" : "")}";
    }

    private void Fail(string fault)
    {
        Fault ??= $"frame {Frames}: {fault}\nbefore that\n{string.Join('\n', _lines.TakeLast(LinesToTell))}";
        Note(fault);
    }

    private void Note(string what) => _lines.Add($"  frame {Frames}: {what}");
}
