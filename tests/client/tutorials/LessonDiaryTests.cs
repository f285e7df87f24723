/*
 * Plays the lessons in a real menu and compares what can be seen with the lines of a diary file.
 * The constructor makes a player with some battles behind him, opens the application and clears
 * away the lessons he missed. Each test then starts lessons, lets Follow tap through them while
 * Look describes the screen, and hands the lines to Check, which gathers faults until the end.
 * Time moves only through Pass, and the player is shared by all lessons of a test, so what one
 * lesson teaches is known to the next.
 */
using System.Globalization;
using System.Text.RegularExpressions;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

/// <summary>What somebody sees of each lesson outside battles: who speaks from where, what is pointed at, and where that leads.</summary>
/// <remarks>Places are told in tenths of the window, from its lower left corner. A ring is told by what it surrounds, and words that belong to one by whether they can be read beside it.</remarks>
public sealed partial class LessonDiaryTests : IDisposable
{
    /// <summary>
    /// MostSteps keeps Follow from running on in a lesson that never ends.
    /// </summary>
    private const int MostSteps = 8, Battles = 13;
    private const float Frame = 0.1f;

    private static readonly Diary _diary = new("client", "tutorials", "LessonDiary.txt");

    /// <summary>
    /// Stands before the world so that it is created first, and is disposed after it.
    /// </summary>
    private readonly Diary.StillClock _clock = new();
    private readonly World _world = new(new(540, 960));
    /// <summary>
    /// Faults are collected and asserted once, so that one run tells of every lesson that has
    /// changed.
    /// </summary>
    private readonly List<string> _faults = [], _missed = [];
    private readonly List<Tutorial> _lessons;
    private readonly GameContent _content;
    private readonly LocalPlayer _player;

    public LessonDiaryTests()
    {
        // The seed is set before anything else, so that what is drawn afterwards comes out alike
        // in each run.
        Seeds.Repeat(1);
        Art.ArtFamilies.Define();
        _content = GameContent.Load(System.IO.Path.GetDirectoryName(ContentFolder.Of("game"))!);
        _player = new(_content, null);
        MadeUpPlayer.WinBattles(_player, Battles);
        _player.Services.localBackend!.LeaveCalendar();
        KalnApplication.Open(_content, _player);
        Terms.Start(Diary.Language);
        // One step that waits for its moment is enough to leave out the whole lesson.
        _lessons = TutorialContent.Read(_content.Tutorials).FindAll(it => !it.modals.Exists(step => step.waitsForItsMoment));
        Pass(10);
        // The player has gone from battle to battle. What was never taught comes at home, each once, and not between the others.
        while (Menus.TutorialStarter.TryTriggerMissedTutorial())
        {
            // The id is taken first, since Destroy ends the lesson and leaves no Tutorial to ask.
            _missed.Add(Lessons.Tutorial!.id);
            Lessons.Destroy();
        }
    }

    public void Dispose()
    {
        // Time scale and running battle are static and would outlive this world.
        BattleTime.SetTimeScale(1);
        KalnMainView.SetBattleNotRunning();
        _world.Dispose();
        _clock.Dispose();
    }

    private static MenuSystems Menus => Globals.Get().menuSystems;
    /// <summary>
    /// Globals holds only a wrapper; the manager is taken from it anew each time and must be there,
    /// or the cast result is null and its use throws.
    /// </summary>
    private static TutorialManager Lessons => (TutorialManager)((WrappedTutorialManager)Globals.Get().tutorialManager).Target!;

    [Fact]
    public void EachLessonIsAsItsLinesSay()
    {
        foreach (var lesson in _lessons)
        {
            GoHome();
            // The first two war lessons belong to the time before the fight, the others to the
            // fight itself. guildWarLineUps needs an open zone without a fight, guildWarAttack
            // needs both.
            if (lesson.Name.StartsWith("guildWar", StringComparison.Ordinal)) GoToWar(isPrepared: lesson.Name is not ("guildWarZones" or "guildWarLineUps"), isInZone: lesson.Name is "guildWarLineUps" or "guildWarAttack");
            // Asked before the start, because the lesson itself may change the answer.
            var isNew = !_player.Progression.FeatureUnlocker.HasSeenTutorial(lesson.Name);
            var begins = Menus.TutorialStarter.TryStartTutorial(lesson.Name);
            List<string> told = [$"{(isNew ? "new" : "known")}, {(begins ? "begins" : "does not begin")}"];
            // Somebody with less experience would see it.
            if (!begins) Lessons.StartTutorial(lesson, 0, out _, null, null);
            Follow(told);
            told.Add(_player.Progression.FeatureUnlocker.HasSeenTutorial(lesson.Name) ? "learned" : "comes again");
            Check(lesson.Name, told);
        }
        Assert.True(_faults.Count == 0, string.Join('\n', _faults));
    }

    /// <summary>Until then it holds nothing up, and it is not learned.</summary>
    [Fact]
    public void ALessonWaitsForItsPageAndEndsWhenThatIsLeft()
    {
        var (unlocks, starter) = (_player.Progression.FeatureUnlocker, Menus.TutorialStarter);
        // The constructor has found these two at home, in this order.
        Assert.Equal(["summon", "quests"], _missed);
        Menus.viewCommandExecutor.ToCampaign(true, CampaignType.Standard);
        Pass(10);
        // The start is accepted on the campaign page, though the lesson belongs to home. Until
        // home is shown it is neither active nor learned.
        Assert.True(starter.TryStartTutorial("quests"));
        Pass(10);
        Assert.Equal((false, false), (unlocks.HasSeenTutorial("quests"), starter.IsAnyTutorialActive()));
        Menus.viewCommandExecutor.ToHome(false);
        Pass(10);
        Assert.Equal((true, true), (unlocks.HasSeenTutorial("quests"), starter.IsAnyTutorialActive()));
        // The tap on the button that is asked for leads to step 2. Going home after that leaves
        // the page of this step, which ends the lesson.
        EventRouter.TapAt(Lessons.FindAskedButton()!.RectTransform.OnScreen().Center);
        Pass(10);
        Assert.Equal(("2", true), (Lessons.Step?.name, Lessons.IsTutorialInSight()));
        Menus.viewCommandExecutor.ToHome(false);
        Pass(10);
        Assert.Null(Lessons.Tutorial);

        // Another day: whoever has just left one is not asked again at home.
        var player = _player.Progression;
        // A new starter over the same lessons and unlocks stands for a new session; it knows
        // nothing of what the other one has started.
        MetaGameTutorialStarter next = new(
            Lessons, _lessons, player.campaignProgressions.GetFunnelCampaign(), Menus, player.AchievementProgression, player.UnitProgression, player.playerProgression, new TutorialStatusTool(unlocks, _ => false));
        // Nobody is taught while something is being loaded.
        next.SetActive(false);
        Assert.False(next.TryTriggerMissedTutorial());
        next.SetActive(true);
        Assert.True(next.TryStartTutorial("summon"));
        Pass(10);
        Lessons.Destroy();
        Assert.False(next.TryTriggerMissedTutorial());
    }

    /// <summary>Wherever somebody stands, however he speaks, and whoever comes after him.</summary>
    [Fact]
    public void EachWayToSpeakIsAsItsLinesSay()
    {
        foreach (var size in (Vector2[])[new(540, 960), new(1280, 720)])
        {
            Display.Size = size;
            foreach (var place in Enum.GetValues<TutorialCharacterPosition>())
                foreach (var style in size.X > size.Y ? [TutorialSpeechBubbleStyle.Regular, TutorialSpeechBubbleStyle.Intercom] : Enum.GetValues<TutorialSpeechBubbleStyle>())
                {
                    GoHome();
                    Tutorial lesson = new() { Name = "talk", id = "talk" };
                    lesson.modals.Add(new() { name = "1", isFree = true });
                    // The first speaker has two texts and the second one, so both a new text and a
                    // change of speaker are seen.
                    lesson.modals[0].dialog.conversation = [Speak("sarmaVessant", TutorialCharacterViewingDirection.Inversed, "Tutorials/won", "Tutorials/lost"), Speak("belvoraPellion", TutorialCharacterViewingDirection.Regular, "Tutorials/scythe")];
                    Lessons.StartTutorial(lesson, 0, out _, null, null);
                    List<string> told = [];
                    Follow(told);
                    Check($"{(size.X > size.Y ? "wide" : "upright")}, {place}, {style}", told);

                    TutorialDialoguePartConfig Speak(string who, TutorialCharacterViewingDirection direction, params string[] words) =>
                        new() { NameLocalizationKey = $"Units/{who}_Name", AssetName = who, Position = place, ViewingDirection = direction, SpeechBubbleStyle = style, LocalizationKeys = words };
                }
        }
        Assert.True(_faults.Count == 0, string.Join('\n', _faults));
    }

    /// <summary>As the lesson proposes, to its end.</summary>
    private void Follow(List<string> told)
    {
        for (var i = 0; i < MostSteps && Lessons.Tutorial != null && !RunningBattle.IsActive; i++)
        {
            // Remembers the length, to tell below whether this step has shown anything.
            var seen = told.Count;
            // While it comes, and once it is there.
            foreach (var frames in (int[])[5, 12])
            {
                // The first look falls into the movement after 5 frames, the second comes 12
                // frames later.
                Pass(frames);
                told.AddRange(Look());
            }
            // An empty screen ends the walk too, so a lesson that waits for another page does not
            // use up all steps.
            if (Lessons.Tutorial == null || told.Count == seen) break;
            // The button that the lesson asks for comes first, then any active button in its
            // popup. Without either, a tap in the middle of the window has to do.
            var asked = Lessons.FindAskedButton() ?? SceneObject.FindAll<TutorialPopupPopup>().SelectMany(it => it.GetInChildren<Button>()).FirstOrDefault(it => it.ActiveAndEnabled);
            told.Add(asked == null ? "tap" : $"tap {Diary.End(asked.SceneObject.Name)}");
            EventRouter.TapAt(asked == null ? Display.Size / 2 : asked.RectTransform.OnScreen().Center);
            Pass(1);
            // One frame after the tap shows what is just leaving. In a battle there are no menus
            // to describe.
            if (!RunningBattle.IsActive) told.AddRange(Look());
        }
        // The battle is asked about first, because the lesson may be over or still open when one
        // begins.
        told.Add(RunningBattle.IsActive ? "leads to a battle" : Lessons.Tutorial == null ? $"leads to {Menus.PageOnTop?.GetType().Name}" : "waits");
        Lessons.Destroy();
    }

    private void GoHome()
    {
        // Nothing can be left while it is still loading, so that is waited for first.
        Beside.Wait(() => !Loader.IsLoading(), () => _world.Step(Frame));
        if (RunningBattle.IsActive) SceneObject.FindAll<KalnMainView>()[0].EndBattleAndGoToMeta();
        Pass(5);
        Menus.PopupOnTop?.AnimateHide();
        Lessons.Destroy();
        Menus.viewCommandExecutor.ToHome(true);
        Pass(10);
        // Arriving at home can start a lesson by itself, which must not be in the way of the one
        // under test.
        Lessons.Destroy();
    }

    /// <param name="isPrepared">Both guilds fight already.</param>
    private void GoToWar(bool isPrepared, bool isInZone)
    {
        if (isPrepared) MadeUpWar.Begin(_player, _content);
        else MadeUpWar.Prepare(_player, _content, isEnlisted: true);
        Menus.viewCommandExecutor.ToGuildWars(true);
        Pass(10);
        // The taps lead from the welcome to the attack view and, if wanted, into a zone. A button
        // that is not on the screen is passed over.
        foreach (var next in (string[])["UI/GuildWars_WelcomePopup_ContinueButton_Welcome", "UI/GuildWars_MainView_Attack_Button", .. isInZone ? ["OpenZone"] : (string[])[]])
        {
            // A lesson lies over the page and could catch the tap.
            Lessons.Destroy();
            if (SceneObject.FindAll<Button>().FirstOrDefault(it => it.SceneObject.Name == next && it.ActiveAndEnabled) is { } button) EventRouter.TapAt(button.RectTransform.OnScreen().Center);
            Pass(10);
        }
        Lessons.Destroy();
    }

    /// <summary>
    /// Waits out any loading before each frame, so the number given is the least that the world is
    /// stepped.
    /// </summary>
    private void Pass(int frames)
    {
        for (var i = 0; i < frames; i++)
        {
            Beside.Wait(() => !Loader.IsLoading(), () => _world.Step(Frame));
            _world.Step(Frame);
        }
    }

    /// <summary>
    /// Describes the screen in a fixed order: speakers with their words, the words of popups,
    /// rings, and how much of the window the lesson catches. The diary compares these lines, so
    /// another order or wording changes its entries.
    /// </summary>
    private static IEnumerable<string> Look()
    {
        foreach (var speaker in SceneObject.FindAll<TutorialPopupDialogueCharacter>().Where(it => it.ActiveAndEnabled))
        {
            var face = speaker.GetInChildren<TutorialPopupDialogueCharacterImage>().FirstOrDefault();
            // The picture is turned round by a negative scale of its parent, not by its own.
            yield return $"{speaker.Visibility} {speaker.AssetName} {(face == null ? "nowhere" : Place(face.RectTransform))}{(face?.Transform.Parent!.LocalScale.X < 0 ? " mirrored" : "")} {speaker.GetInChildren<CanvasGroup>()[0].Alpha:0.0}";
            foreach (var words in speaker.GetInChildren<TextLabel>()) yield return $"{words.Text} {Place(words.RectTransform)}";
        }
        // Read into a list first, because the words below are placed by the first ring before the
        // rings themselves are told.
        var rings = SceneObject.FindAll<TutorialPopupArrow>().Where(it => it.ActiveAndEnabled && it.Surrounded != null).Select(it => it.RectTransform.OnScreen()).ToList();
        foreach (var words in SceneObject.FindAll<TutorialPopupPopup>().Where(it => it.ActiveAndEnabled && it.Alpha > 0))
            yield return $"{string.Join(' ', words.GetInChildren<TextLabel>().Where(it => it.ActiveAndEnabled).Select(it => it.Text))} {(rings is [var first, ..] ? PlaceBy(first, words.RectTransform.OnScreen()) : Place(words.RectTransform))}";
        foreach (var ring in rings) yield return $"ring around {NameWithin(ring)}";
        const int Across = 6, Up = 10;
        // Tries the middle of each of 6 by 10 fields and counts those where something of the
        // lesson lies on top. For i = 7 that is column 1, row 1, at 0.25 of the width and 0.15 of
        // the height.
        var held = Enumerable.Range(0, Across * Up).Count(i => EventRouter.RaycastAll(Display.Size * new Vector2((i % Across + 0.5f) / Across, (i / Across + 0.5f) / Up)) is [var top, ..] && IsOfLesson(top));
        if (held > 0) yield return $"catches {held}";

        // The middle of the window becomes "5.00:5.00". Two decimals and the invariant culture are
        // what Exact looks for later.
        static string Place(RectTransform part) => part.OnScreen() is var it ? string.Create(CultureInfo.InvariantCulture, $"{it.Center.X / Display.Size.X * 10:0.00}:{it.Center.Y / Display.Size.Y * 10:0.00}") : "";
    }

    private static bool IsOfLesson(Component it) => it.GetInParents<TutorialPopupDialogue>() != null || it.GetInParents<KalnTutorialHud>() != null;

    /// <summary>Wherever a page has what is pointed at, the words have to be read together with it.</summary>
    private static string PlaceBy(Rect ring, Rect words)
    {
        // A share of the window's height for both directions: 240 in a window 960 high.
        const float far = 0.25f;
        if (words.X < 0 || words.Y < 0 || words.Max.X > Display.Size.X || words.Max.Y > Display.Size.Y) return "cut off";
        var (across, up) = (Gap(ring.X, ring.Max.X, words.X, words.Max.X), Gap(ring.Y, ring.Max.Y, words.Y, words.Max.Y));
        // Negative gaps in both directions mean that the two overlap; with only one negative they
        // lie side by side, and the larger gap is their distance.
        return across < 0 && up < 0 ? "over it" : MathF.Max(across, up) > far * Display.Size.Y ? "far from it" : "beside it";

        // 10 to 20 and 35 to 50 give 15; 10 to 20 and 15 to 30 give -5, an overlap of 5.
        static float Gap(float low, float high, float otherLow, float otherHigh) => MathF.Max(low, otherLow) - MathF.Min(high, otherHigh);
    }

    /// <summary>What a player sees in a ring, whatever the lesson meant. A row is known by its first words.</summary>
    private static string NameWithin(Rect ring)
    {
        // Pages move while they open.
        const float most = 100;
        List<(float Way, string Name)> found = [];
        // Starts at the topmost thing under the middle of the ring that is not the lesson's own,
        // and climbs through its parents, since the ring may surround any of them.
        for (var it = EventRouter.RaycastAll(ring.Center).Find(it => !IsOfLesson(it))?.Transform; it is RectTransform part; it = it.Parent)
        {
            // A button goes before a row and a row before a list; parts that are none of these get
            // no name and are passed over.
            var name = part.Get<Button>() != null ? Diary.End(part.SceneObject.Name)
                : part.Get<PoolableWidget>() is { } row ? $"{row.GetType().Name} {row.GetInChildren<TextLabel>().FirstOrDefault(words => words.ActiveAndEnabled && words.Text != "")?.Text}"
                : part.Get<ScrollRect>() != null ? $"list of {part.GetInChildren<PoolableWidget>().FirstOrDefault()?.GetType().Name}" : null;
            var place = part.OnScreen();
            // Adds the distances of the lower left and the upper right corners, so that size
            // counts as well as position. Corners that are both off by 3 and 4 give 5 + 5 = 10.
            if (name != null) found.Add(((place.Min - ring.Min).Length() + (place.Max - ring.Max).Length(), name));
        }
        return found.Where(it => it.Way < most).OrderBy(it => it.Way).Select(it => it.Name).FirstOrDefault("nothing");
    }

    private void Check(string name, IEnumerable<string> told)
    {
        // Entries are rounded with the diary's own lines in view before they are compared.
        if (_diary.FindFault(name, told.Select(it => Round(name, it))) is { } fault) _faults.Add(fault);
    }

    /// <summary>What stands between two tenths is at the one that its line names, so that nothing changes with slightly larger letters.</summary>
    private static string Round(string name, string entry)
    {
        // Entries without a place, such as "tap" or "waits", stay as they are.
        if (Exact().Match(entry) is not { Success: true } place) return entry;
        var (x, y) = (Near(place.Groups[1].Value), Near(place.Groups[2].Value));
        var rounded = (from across in x from up in y select Exact().Replace(entry, $"{across}:{up}")).ToList();
        // The nearest pair comes first in the list and is used if the diary has none of them, so a
        // fault names the likeliest place.
        return rounded.Find(it => _diary.Tells(name, it)) ?? rounded[0];

        // Gives the whole tenths less than 0.8 away, nearest first. 4.30 may be 4 or 5, while 4.10
        // can only be 4, as 5 is 0.9 away. Floor also suits places left of the window: -0.30 gives
        // 0, then -1.
        static List<int> Near(string number)
        {
            const float far = 0.8f;
            var exact = float.Parse(number, CultureInfo.InvariantCulture);
            return [.. new[] { (int)MathF.Floor(exact), (int)MathF.Floor(exact) + 1 }.Where(it => MathF.Abs(it - exact) < far).OrderBy(it => MathF.Abs(it - exact))];
        }
    }

    /// <summary>
    /// Exactly two decimals on both sides of the colon, so a lone opacity such as 0.5 is never
    /// taken for a place.
    /// </summary>
    [GeneratedRegex(@"(-?\d+\.\d\d):(-?\d+\.\d\d)")] private static partial Regex Exact();
}
