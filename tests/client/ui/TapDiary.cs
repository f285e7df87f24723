using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;
using Engine;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient.Tests;

/// <summary>
/// What comes of the buttons of each page, a line each: words that rise, what is seen then or no longer, where it leads, what the server is asked, and what the player gets or pays.
/// Where a button asks something, its line goes on with the answer.
/// </summary>
/// <remarks>Of a page that opens only its name is told, and what is special there: who or what it is about, amounts, signs. Its words stand in its own lines (see <see cref="Says"/>).</remarks>
/// <param name="diary">Where these lines stand.</param>
internal sealed partial class TapDiary(World world, MenuPage page, string state, Diary diary)
{
    private const int MostPresses = 20, MostOfAll = 50, MostOfAKind = 2, MostNameless = 12, MostGone = 6, MostOfPopup = 20, MostOfQuestion = 15, MostOfPage = 16, BeginOfPage = 5, CommonShare = 8, MostStepsBack = 4, MostAsked = 6, MostBatches = 8, MostOfWhole = 200, MostOfLanguage = 2;

    /// <summary>After the name of a page that a line tells whole, because no page of the gallery shows it like that. Whoever writes it there gets its words with the next KALN_ANEW.</summary>
    private const string Says = ", which says";

    /// <summary>What lies behind a popup closes it, and nobody presses on in a game that is left or begins anew.</summary>
    private static readonly string[] _unpressed = ["", "Scrim", "Back", "Close", "GameIsOpen_TryAgain", "QuitGamePopup_QuitButton"];

    /// <summary>They stand on many pages and do the same there, or only explain something.</summary>
    private static readonly string[] _common =
    [
        "More", "ResourceBarWidget", "RewardWidget", "WhereToFindLocationWidget", "WhereToFind_Go", "info", "badge.dark", "plate.even", "plate.gold", "pill.low", "pill.condition", "Weapon", "Unit_Health", "Unit_Damage",
        "Unit_FixedArmor", "Unit_Movement",
    ];

    private static readonly string[] _everywhere = ["More", "ResourceBarWidget"];

    /// <summary>Which of their words they show is up to whoever opens them.</summary>
    private static readonly string[] _messages = [nameof(GenericMessagePopup), nameof(MessagePopup), nameof(NotEnoughResourcesPopup), nameof(LoadingPopup), nameof(TimedReminderPopup)];

    /// <summary>Pieces of a layout, which only their words tell apart.</summary>
    private static readonly string[] _pieces = ["Row", "Stack", "Picture", "Touch", "Thing", "bar", "pill", "plate", "line"];

    private readonly Dictionary<string, List<string>> _pressed = [];
    private readonly List<string> _asked = [];
    private Film? _film;

    /// <summary>What stood last on the pages of a way: who comes back to one is told what is different.</summary>
    private readonly Dictionary<string, List<string>> _seen = [];

    /// <summary>On a way, what was seen after the last step.</summary>
    private PageDiary.View? _last;

    /// <summary>What is being done, as its line is called.</summary>
    private string _deed = "";

    /// <summary>What was done last has led to something small, which may want an answer.</summary>
    private bool _isQuestion;

    public static Diary Lines { get; } = new("client", "ui", "TapDiary.txt") { LeavesOrderToPages = true };

    /// <summary>On the page that is open.</summary>
    /// <param name="reopen">For what leads away for good, such as the way to another tab.</param>
    /// <returns>What is wrong with the lines of this state.</returns>
    public string? PressAll(Action reopen)
    {
        PressEach(FindNext, MostPresses, answers: true, reopen);
        return Lines.FindFaults(state, _pressed);
    }

    /// <summary>Also what has no name, what only explains something, and the second of a kind. No question is answered.</summary>
    /// <param name="reopen">For what leads away for good, such as the way back.</param>
    /// <returns>What comes of each.</returns>
    public Dictionary<string, List<string>> PressEverything(Action reopen)
    {
        PressEach(FindRest, MostOfAll, answers: false, reopen);
        return _pressed;
    }

    private void PressEach(Func<Touchable?> find, int most, bool answers, Action? reopen = null)
    {
        Listen();
        WaitForButtons();
        var start = PageDiary.Look().Screen;
        for (var place = start; place == start && _pressed.Count < most && find() is { } next;)
        {
            _deed = next.Name;
            _pressed.Add(_deed, Press(next.At, answers));
            // An explanation takes the next tap, or covers what is to be tapped, where it happens to lie over it.
            foreach (var it in SceneObject.FindAll<TooltipManager>()) it.HideCurrentTooltips(invokeOnTooltipsClosedOnceCallbacks: true);
            Pass(1);
            place = PageDiary.Look().Screen;
            for (var steps = 0; steps < MostStepsBack && place != start; steps++)
            {
                GoBack();
                Wait();
                place = PageDiary.Look().Screen;
            }
            if (place == start || reopen == null) continue;
            reopen();
            Listen();
            // Questions and prizes heed no tap before they can be read.
            if (PageDiary.FindTop() is MachinesOfWarEvent_StartConfirmationPopup or MachinesOfWarEventApplyEnhancementPopup or GuildDePromoteConfirmationPopup
                or GenericMessagePopup or MessagePopup or ARankingPrizePopup or OutOfStaminaPopup) Pass(5);
            WaitForButtons();
            place = PageDiary.Look().Screen;
        }
    }

    /// <summary>One thing after the other, whatever the screen is by then.</summary>
    /// <param name="way">Names of buttons, "2nd" before those that are there several times and "twice" for two quick taps, and what else can happen (see <see cref="Do"/>).</param>
    /// <param name="then">What happens at the step of that name.</param>
    /// <returns>What comes of each step, and what moves then.</returns>
    public (Dictionary<string, List<string>> Lines, Dictionary<string, List<string>> Films) Walk(string way, Action then)
    {
        Listen();
        Dictionary<string, List<string>> lines = [], films = [];
        _last = PageDiary.Look();
        foreach (var (i, step) in way.Split(" > ").Index())
        {
            _seen[_last.Screen] = [.. Texts(_last)];
            (_film, _deed) = (new(), $"{i + 1} {step}");
            var before = _last.Screen;
            lines.Add(_deed, Tell(() => Do(step, then), MostOfPage));
            var film = _film.Tell(PageDiary.FindTop());
            // How a page comes in is told by its own film.
            if (_last.Screen != before) film.RemoveAll(Film.IsEntrance);
            // A chest falls everywhere as on its own page.
            film.RemoveAll(it => it.Split(' ')[1] == "chest");
            if (film.Count > 0) films.Add(_deed, film);
        }
        return (lines, films);
    }

    private void Do(string step, Action then)
    {
        if (Enum.TryParse(step, out ServerMood mood)) page.MadeUp.Server.Mood = mood;
        else if (step == "back") GoBack();
        else if (step == "turn") Diary.Turn();
        else if (step == "then")
        {
            then();
            Settle();
            _asked.Clear();
        }
        else if (step == "wait") Pass(25);
        else if (step.Split(' ', 3) is ["write", var field, var text]) SceneObject.FindAll<InputField>().First(it => it.ActiveAndEnabled && Diary.End(it.SceneObject.Name) == field).Text = text;
        else if (step.StartsWith("hours ", StringComparison.Ordinal))
        {
            page.Player.TravelTo(TimeManager.CurrentClientTimeUtc().AddHours(int.Parse(step[6..], CultureInfo.InvariantCulture)));
            page.Player.Update();
            Pass(15);
            // What is asked then has no certain order.
            Settle();
            _asked.Clear();
        }
        else
        {
            var isTwice = step.StartsWith("twice ", StringComparison.Ordinal);
            if (isTwice) step = step[6..];
            var which = Which().Match(step);
            var (name, number) = (step[which.Length..], which.Success ? int.Parse(which.Groups[1].Value, CultureInfo.InvariantCulture) - 1 : 0);
            if (name == "nameless") name = "";
            if (Find(name).Count <= number) ScrollTo(name, number);
            // The same for a campaign's.
            for (var i = 0; i < 25 && Find(name).Count <= number; i++) Pass(1);
            var found = Find(name);
            Assert.True(found.Count > number, $"There is no \"{step}\" on {PageDiary.Look().Screen}, only {string.Join(", ", Named().Select(it => it.Name))}");
            EventRouter.TapAt(found[number].At, isFinger: isTwice);
            if (!isTwice) return;
            world.Step(0.05f);
            EventRouter.TapAt(found[number].At, isFinger: true);
        }
    }

    private static List<Touchable> Find(string name) => Named().FindAll(it => it.Name == name);

    private void ScrollTo(string name, int number)
    {
        if (SceneObject.FindAll<Selectable>().Where(it => it.ActiveAndEnabled && Diary.End(it.SceneObject.Name) == name).Skip(number).FirstOrDefault() is not { } hidden) return;
        hidden.GetInParents<ScrollRect>()?.ScrollVerticallyToElementImmediately(hidden.RectTransform);
        Wait();
    }

    private void Listen()
    {
        var services = page.Player.Services;
        var line = services.webSender.Line!;
        services.webSender.Line = server => new Ear(line(server), _asked);
        Settle();
    }

    private void GoBack() => ((BackButtonManager)page.MadeUp.Menus.BackButtonManager).HandleOnBackButtonDown();

    private static List<Touchable> Controls() => Named().FindAll(it => !_unpressed.Contains(it.Name));

    private static List<Touchable> Named()
    {
        var under = EventRouter.RaycastNow();
        return Reach.Controls().FindAll(it => !it.Name.Contains("/UI/Tabs_", StringComparison.Ordinal)).ConvertAll(it => it with { Name = NameOf(it, under) });
    }

    private static string NameOf(Touchable it, Func<Vector2, List<Graphic>> under)
    {
        var name = Diary.End(it.Name);
        // A reward that waits is more than one that only tells what it is.
        if (it.IsProposed && _common.Contains(name)) return $"{name} now";
        return _pieces.Contains(name) && under(it.At)[0].GetInParents<Selectable>()?.GetInChildren<TextLabel>().Select(label => label.Text.Trim().Split(' ')[0]).FirstOrDefault(text => text.Any(char.IsLetter)) is { } words
            ? $"{name} {words}" : name;
    }

    /// <summary>What leads on comes last. Otherwise each state has an order of its own, so that all have their turn somewhere.</summary>
    private Touchable? FindNext() => Controls().Where(it => !_pressed.ContainsKey(it.Name) && (!_common.Contains(it.Name) || Mix(it.Name) % CommonShare == 0))
        .OrderBy(it => it.IsProposed).ThenBy(it => Mix(it.Name)).Select(it => (Touchable?)it).FirstOrDefault();

    private Touchable? FindRest() => Named().Where(it => it.Name == "" || !_unpressed.Contains(it.Name) && !_everywhere.Contains(it.Name)).GroupBy(it => it.Name)
        .SelectMany(kind => kind.Take(kind.Key == "" ? MostNameless : MostOfAKind).Select((it, i) => it with { Name = i == 0 && it.Name != "" ? it.Name : $"{it.Name} {i + 1}".Trim() }))
        .Where(it => !_pressed.ContainsKey(it.Name)).OrderBy(it => it.IsProposed).Select(it => (Touchable?)it).FirstOrDefault();

    private uint Mix(string button) => (state + button).Aggregate(7u, (sum, letter) => sum * 31 + letter);

    private List<string> Press(Vector2 at, bool answers)
    {
        var entries = Tell(() => EventRouter.TapAt(at), BeginOfPage);
        // Larger pages are no question.
        if (!answers || !_isQuestion || Controls().FindAll(it => !_common.Contains(it.Name)) is not { Count: > 0 } controls) return entries;
        // Of two answers the last one changes something.
        var answer = controls.OrderBy(it => it.IsProposed).ThenByDescending(it => it.At.Y).ThenBy(it => it.At.X).Last();
        return [.. entries, $"then {answer.Name}", .. Press(answer.At, answers: false)];
    }

    /// <param name="mostOfLarger">Of what is special on a page to which it leads, unless that is little.</param>
    private List<string> Tell(Action deed, int mostOfLarger)
    {
        var (before, said, owned) = (_last ?? PageDiary.Look(), Flyouts(), Count());
        _asked.Clear();
        deed();
        Wait();
        var after = PageDiary.Look();
        if (_last != null) _last = after;
        List<string> entries = [.. Flyouts().Except(said).Select(it => $"\"{it}\""), .. Diary.Except(Texts(after, tips: true), Texts(before, tips: true))];
        _isQuestion = false;
        if (after.Screen == before.Screen)
        {
            var gone = Diary.Except(Texts(before), Texts(after));
            entries.AddRange(Diary.Except(Texts(after), Texts(before)).Take(MostOfPage));
            // A page that shows something else now is told by what it shows.
            if (gone.Count <= MostGone) entries.AddRange(gone.Select(it => $"no {it}"));
        }
        else
        {
            var (to, special) = ($"to {after.Screen}", Special(after));
            _isQuestion = special.Count <= (after.IsPage ? MostOfQuestion : MostOfPopup);
            if (_seen.TryGetValue(after.Screen, out var former)) entries.AddRange([to, .. Diary.Except(Texts(after), former), .. Diary.Except(former, Texts(after)).Select(it => $"no {it}")]);
            else if (diary.Tells($"{state} => {_deed}", to + Says)) entries.AddRange([to + Says, .. Texts(after).Take(MostOfWhole)]);
            // Whoever has chosen another language sees that by the first words.
            else entries.AddRange([to, .. Choose(to, special, Terms.Language != Diary.Language.Language ? MostOfLanguage : _isQuestion ? MostOfPopup : mostOfLarger)]);
        }
        // Without an answer the game asks again after some time.
        if (page.MadeUp.Server.Mood is ServerMood.Answers or ServerMood.Refuses) entries.AddRange(_asked.Distinct().Take(MostAsked));
        entries.AddRange(Count().Where(it => it.Value != owned.GetValueOrDefault(it.Key)).Select(it => $"{it.Key} {it.Value - owned.GetValueOrDefault(it.Key):+0;-0}"));
        return entries;
    }

    /// <summary>The first ones; but those that the line names, as long as they stand there in that order, whatever has come between them.</summary>
    private List<string> Choose(string to, List<string> special, int most)
    {
        var first = special[..Math.Min(most, special.Count)];
        return special.Count <= most ? first : diary.WhatFollows($"{state} => {_deed}", to, most).FirstOrDefault(told => StandIn(told, special)) ?? first;

        static bool StandIn(List<string> told, List<string> all)
        {
            var at = -1;
            return told.TrueForAll(it => (at = all.IndexOf(it, at + 1)) >= 0);
        }
    }

    /// <summary>Without the page's own words; but the first one of a message tells which it is.</summary>
    private static List<string> Special(PageDiary.View it) =>
        [.. it.Entries.Where(entry => !entry.IsTip && !entry.IsBar).Where((entry, i) => i == 0 && _messages.Contains(it.Screen) || !Diary.IsWordOfPage(entry.Text)).Select(TextOf)];

    private static IEnumerable<string> Texts(PageDiary.View it, bool tips = false) => it.Entries.Where(entry => entry.IsTip == tips).Select(TextOf);

    /// <summary>The version is another after each change of the game.</summary>
    private static string TextOf(PageDiary.Entry it) => it.Text.Replace(new ActiveBuildSettings().VersionWithVersionCode, "VERSION");

    private static List<string> Flyouts() => [.. SceneObject.FindAll<PoolableFlyout>().Where(it => it.ActiveAndEnabled).Select(it => it.Text.Label.Text.ReplaceLineEndings(" ")).Distinct()];

    /// <summary>All that the player owns.</summary>
    private Dictionary<string, int> Count() => Enum.GetValues<ResourceCategory>()
        .SelectMany(category => page.Player.Progression.resourceProgression.GetAllAmountsOfCategory(category).Select(it => (Name: category == ResourceCategory.Global ? it.Key : $"{category}.{it.Key}", it.Value)))
        .OrderBy(it => it.Name, StringComparer.Ordinal).ToDictionary(it => it.Name, it => it.Value);

    /// <summary>Long enough for the player to have read a question, which takes no answer before.</summary>
    private void Wait()
    {
        Settle();
        Pass(5);
        Settle();
    }

    /// <summary>The result of a battle takes no tap before its last step.</summary>
    private void WaitForButtons()
    {
        for (var i = 0; i < 90 && SceneObject.FindAll<EndScreen>().Any(it => !it.IsHidden() && !it.IsReady); i++) Pass(1);
    }

    private void Pass(int frames)
    {
        for (var i = 0; i < frames; i++)
        {
            world.Step(0.12f);
            _film?.Look();
        }
    }

    /// <summary>All that is waiting to be sent goes now, whatever the clock says.</summary>
    private void Settle()
    {
        var services = page.Player.Services;
        for (var i = 0; i < MostBatches && (i == 0 || services.clientApi.GetGameEventQueueSize() > 0); i++)
        {
            services.clientApi.ResetGameEventRetryTimer();
            services.Settle();
        }
    }

    [GeneratedRegex(@"^(\d+)(st|nd|rd|th) ")] private static partial Regex Which();

    /// <summary>Hears what the server is asked.</summary>
    private sealed partial class Ear(IServerTransport server, List<string> heard) : IServerTransport
    {
        private const int MostValues = 5;

        public IMessageSocket OpenSocket(string url, IReadOnlyDictionary<string, string> headers) => server.OpenSocket(url, headers);

        public ITransportCall Send(TransportRequest request)
        {
            if (request.Body is { } body && request.Url.Contains("events", StringComparison.Ordinal))
            {
                var asked = JObject.Parse(request.Headers.GetValueOrDefault("Content-Encoding") == "gzip" ? ZipUtil.GzipDecompress(body) : Encoding.UTF8.GetString(body));
                foreach (var it in asked["events"] as JArray ?? [asked]) heard.Add(string.Join(' ', Values(it["data"] as JObject).Take(MostValues).Prepend($"asks {it["type"]}")));
            }
            return server.Send(request);
        }

        private static IEnumerable<string> Values(JObject? data) => data?.Descendants().OfType<JValue>().Where(it => it.Value is not (null or "") && !Changing().IsMatch($"{it}"))
            .Select(it => it.Value is bool isSo ? $"{(isSo ? "" : "not ")}{((JProperty?)it.Parent)?.Name}" : $"{it}") ?? [];

        /// <summary>Moments, and names that are made up anew each time.</summary>
        [GeneratedRegex(@"\d{7}|[0-9a-f]{8}|[{}\s]")] private static partial Regex Changing();
    }
}
