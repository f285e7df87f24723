using Engine;
using Engine.Views;
using KalnCore;

namespace KalnClient;

/// <summary>Finds errors by pressing each button of a page of the gallery.</summary>
/// <param name="content">The folder of the game's content.</param>
/// <param name="language">The language of the texts, which are checked as well.</param>
public sealed class ButtonFaults(string content, string language = ContentTexts.English)
{
    private const float Frame = 1 / 30f;
    private const int Opening = 20, Pause = 8, MostPresses = 150, MostBacks = 2, MostBacksToOwn = 6, Patience = 25;
    private const string Quit = "UI/QuitGamePopup_QuitButton", Restart = "UI/GameIsOpen_TryAgain", Tabs = "/UI/Tabs_";

    private static readonly Vector2 _upright = new(540, 960), _wide = new(1280, 720);

    private static readonly int[] _absences = [1, 40];
    private static readonly ServerMood[] _moods = [ServerMood.Refuses, ServerMood.IsAway];

    private readonly TermTable _texts = ContentTexts.Read(content, language);

    /// <summary>The names of the pressed buttons. A popup that opens from several pages is only tested once.</summary>
    private readonly HashSet<string> _pressed = [];

    /// <summary>The texts with missing values, which are only reported once.</summary>
    private readonly HashSet<string> _unfilled = [];

    /// <summary>Opens each sheet, turns the window, and presses all reachable buttons, also on the popups that open. The calling thread must not have a world.</summary>
    /// <returns>The errors that were logged.</returns>
    public List<string> Find(GalleryPage page)
    {
        List<string> faults = [];
        HashSet<string> seen = [];
        for (int sheet = 0, count = 1; sheet < count; sheet++)
        {
            HashSet<string>? left = null;
            // A button may leave the sheet for good. It is opened again to press the others.
            for (var before = int.MaxValue; left == null || left.Count > 0 && left.Count < before;)
            {
                before = left?.Count ?? int.MaxValue;
                count = Visit(page, sheet, ref left, seen, faults);
            }
        }
        return faults;
    }

    /// <returns>The number of sheets.</returns>
    private int Visit(GalleryPage page, int index, ref HashSet<string>? left, HashSet<string> seen, List<string> faults)
    {
        var done = "it opens";
        using World world = new(_upright);
        world.Logged += (kind, text, stack) =>
        {
            // Refusals of the made-up server are logged as errors, but are none.
            if (kind is LogKind.Error or LogKind.Exception or LogKind.Assert && !text.Contains(MadeUpServer.Reason, StringComparison.Ordinal))
                faults.Add($"{page.Name}, sheet {index + 1}, when {done}: {text}\n{stack}");
        };
        Terms.Start(_texts);
        GallerySheet sheet = new(index, Shape.New<RectTransform>("Body", "", Pieces.Layer("Gallery canvas")).Stretch(24, Gallery.Below, 24, Gallery.Above));
        page.Open(sheet);
        var menus = page as MenuPage;
        Wait(Opening);
        var first = SceneObject.FindAll<PageScreen>().FirstOrDefault(it => !it.IsHidden());
        var isFirst = left == null;
        if (left == null)
        {
            Display.Size = _wide;
            Wait(Pause);
            Display.Size = _upright;
            Wait(Pause);
            left = [.. Reach.Controls().Select(it => it.Name).Where(name => !name.Contains(Tabs, StringComparison.Ordinal) && !IsWayOut(name) && seen.Add(name))];
            if (menus != null)
            {
                // Buttons whose request was refused or lost can be pressed again.
                foreach (var mood in _moods)
                {
                    menus.MadeUp.Server.Mood = mood;
                    Press([.. left], explores: false);
                }
                menus.MadeUp.Server.Mood = ServerMood.Answers;
            }
        }
        Press(left, explores: true);
        if (isFirst && first != null) Forget(first);
        return sheet.Count;

        // Lets a long time pass on the page, as if the player had left the device.
        void Forget(PageScreen page)
        {
            try
            {
                foreach (var days in _absences)
                {
                    page.Show();
                    Wait(Pause);
                    done = $"it stays open for {days} days";
                    TimeManager.SetTimeTravel(TimeSpan.FromDays(days).Ticks, null);
                    Wait(Opening);
                    if (!page.IsHidden()) page.Refresh();
                    Wait(Opening * 2);
                }
            }
            finally
            {
                TimeManager.SetTimeTravel(0, null);
            }
        }

        void Press(HashSet<string> own, bool explores)
        {
            for (var (presses, backs) = (0, 0); presses < MostPresses && backs < (own.Count > 0 ? MostBacksToOwn : MostBacks); presses++)
            {
                var found = Reach.Controls().FindAll(it => !IsWayOut(it.Name));
                var next = found.Find(it => own.Contains(it.Name));
                if (next.Name == null && explores) next = found.Find(it => !_pressed.Contains(it.Name));
                if (next.Name != null)
                {
                    if (explores) _pressed.Add(next.Name);
                    own.Remove(next.Name);
                    (done, backs) = ($"{next.Name} is pressed", 0);
                    EventRouter.TapAt(next.At);
                }
                else if (menus == null) break;
                else
                {
                    (done, backs) = ("somebody goes back", backs + 1);
                    if (own.Count > 0 && !menus.MadeUp.Menus.IsPopupOpen && first != null && first.IsHidden()) first.Show();
                    else ((BackButtonManager)menus.MadeUp.Menus.BackButtonManager).HandleOnBackButtonDown();
                }
                menus?.Player.Services.Settle();
                Wait(Pause);
                if (menus != null && first != null) AwaitControls();
            }
        }

        // Waits until there are controls again, but not forever.
        void AwaitControls()
        {
            for (var seconds = 0; Reach.Controls().Count == 0; seconds++)
            {
                if (seconds == Patience)
                {
                    faults.Add($"{page.Name}, sheet {index + 1}, when {done}: nothing can be pressed any more");
                    return;
                }
                Wait((int)(1 / Frame));
                menus.Player.Services.Settle();
            }
        }

        void Wait(int frames)
        {
            for (var i = 0; i < frames; i++) world.Step(Frame);
            foreach (var text in SeenParts.UnfilledTexts())
                if (_unfilled.Add(text)) faults.Add($"{page.Name}, sheet {index + 1}, when {done}: a value is missing in \"{text}\"");
        }
    }

    /// <summary>Whether a button leaves or restarts the game, after which no other button could be pressed.</summary>
    private static bool IsWayOut(string name) => name.EndsWith(Quit, StringComparison.Ordinal) || name.EndsWith(Restart, StringComparison.Ordinal) || name.Contains(DebugElement.Danger, StringComparison.Ordinal);
}
