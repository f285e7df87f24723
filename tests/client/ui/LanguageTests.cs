using System.Text.RegularExpressions;
using Engine;

namespace KalnClient.Tests;

[Trait("Seconds", "25"), Trait("Parts", "4")]
public sealed partial class LanguageTests
{
    public static TheoryData<string, string> States
    {
        get
        {
            TheoryData<string, string> states = [];
            foreach (var (page, state) in AllStates) states.Add(page, state);
            return states;
        }
    }

    private static IEnumerable<(string Page, string State)> AllStates =>
        from type in typeof(MenuPage).Assembly.GetTypes()
        // Developers read their menu and write their reports in English.
        where type.IsSubclassOf(typeof(MenuPage)) && !type.IsAbstract && type != typeof(ReportsPages) && type != typeof(DebugMenuPage)
        let page = (MenuPage)Activator.CreateInstance(type)!
        from state in page.StateNames
        // Its text repeats one sentence by hand.
        where state != MessagePopupPage.LongText
        select (type.FullName!, state);

    private static readonly TermTable _english = ContentTexts.Read(System.IO.Path.GetDirectoryName(ContentFolder.Of("game"))!), _other = Translate(_english);

    static LanguageTests()
    {
        // Faces are drawn by those who know how, whatever was tested before.
        Art.ArtFamilies.Define();
        // What made-up members have said stays in the chat as it was, whatever the language is then. So it is told like all other texts from the beginning.
        foreach (var term in _english.Texts.Keys.Where(it => it.StartsWith("GuildTalk/", StringComparison.Ordinal)).ToList()) _english.Texts[term] = Diary.Language.Texts[term];
    }

    /// <summary>Every letter of the second language is another one, so that a word of the first is found wherever it stays.</summary>
    private static TermTable Translate(TermTable english)
    {
        TermTable other = new() { Language = "xx" };
        foreach (var (term, text) in english.Texts) other.Texts[term] = Kept().Replace(text, kept => kept.Groups[1].Success ? kept.Value : string.Concat(kept.Value.Select(Turn)));
        return other;
    }

    /// <summary>It takes time to open them all, so both is looked at here.</summary>
    [Theory, MemberData(nameof(States))]
    public void TheDiaryOfPagesHoldsAndNoWordOfTheOldLanguageStays(string name, string state)
    {
        using Diary.StillClock clock = new();
        using World world = new(new(540, 960));
        Terms.Start(_english);
        var page = (MenuPage)Activator.CreateInstance(typeof(MenuPage).Assembly.GetType(name)!)!;
        var menus = page.Begin(state);
        var film = new Film().Watch(world, 1.5f).Tell(PageDiary.FindTop());
        // What is always at home is told by its own states.
        var isGuest = PageDiary.FindTop() is KalnHome && page is not KalnHomePage;
        if (isGuest) film.Clear();
        Assert.Empty(Terms.Missed);
        Diary.Unroll();
        Terms.Start(_other);
        Terms.Language = "xx";
        menus.FollowLanguage();
        world.Wait(0.3f);
        // What players typed stays as it is, and languages keep their own names.
        string[] kept = ["xx", .. KalnLocalization.Languages.GetSupportedLanguages().Select(language => language.LanguageNameInItsOwnLocalFormat)];
        var left = SceneObject.FindAll<TextLabel>().Where(label => label.ActiveAndEnabled && !label.Text.Contains('\r') && label.GetInParents<InputField>() == null && !kept.Contains(label.Text))
            .Where(label => Word().IsMatch(Mark().Replace(label.Text, "")) && IsTranslated(label, _english))
            .Select(label => $"{Path(label.Transform)}: {label.Text}").Distinct().ToList();
        Assert.True(left.Count == 0, string.Join("\n", left));
        Terms.Start(Diary.Language);
        Terms.Language = Diary.Language.Language;
        menus.FollowLanguage();
        world.Wait(0.3f);
        // Explanations close with their language.
        if (PageDiary.Look().Entries.Count == 0) Reopen();
        var line = $"{page.GetType().Name}, {state}";
        string?[] faults =
        [
            PageDiary.Colours.FindFault(line, PageDiary.LookAtColours(isGuest)), PageDiary.Lines.FindFault(line, PageDiary.Read(isGuest)), PageDiary.Films.FindFault(line, film),
            new TapDiary(world, page, line, TapDiary.Lines).PressAll(Reopen), new LaterDiary(world, page, menus, line).Tell(),
        ];
        Assert.True(Array.TrueForAll(faults, it => it == null), string.Join('\n', faults.OfType<string>()));

        void Reopen()
        {
            foreach (var root in Scenes.Active.Roots.ToArray()) EngineObject.DestroyNow(root);
            menus = page.Begin(state);
            world.Wait(0.3f);
        }
    }

    [Fact]
    public void EachLineOfTheDiariesBelongsToAPage() => Assert.Empty(PageDiary.Lines.Names.Concat(PageDiary.Films.Names).Concat(PageDiary.Colours.Names).Concat(TapDiary.Lines.Names.Concat(LaterDiary.Lines.Names).Select(it => it[..it.IndexOf(" => ", StringComparison.Ordinal)])).Except(AllStates.Select(it => $"{it.Page[(it.Page.LastIndexOf('.') + 1)..]}, {it.State}")));

    /// <summary>Pages also show words that a server, or whoever wrote the page, has made up. Those are no text of the game.</summary>
    private static bool IsTranslated(TextLabel label, TermTable english)
    {
        if (label.Get<Localize>() is { Term: not "" } it) return it.Term != "RawText" && Terms.Has(it.Term);
        var letters = label.Text.Count(char.IsLetter);
        return english.Texts.Values.Any(text => text.Length > 2 && text.Count(char.IsLetter) * 2 >= letters && label.Text.Contains(text, StringComparison.Ordinal));
    }

    private static char Turn(char c) => c is >= 'a' and <= 'z' ? (char)('а' + c - 'a') : c is >= 'A' and <= 'Z' ? (char)('А' + c - 'A') : c;
    private static string Path(Transform? it) => it == null ? "" : it.Parent == null ? it.SceneObject.Name : $"{Path(it.Parent)}/{it.SceneObject.Name}";

    /// <summary>Tags and parameters, or what may be translated.</summary>
    [GeneratedRegex(@"(<[^>]*>|\{[^}]*\}|\[[^\]]*\])|[^<{\[]+")] private static partial Regex Kept();
    /// <summary>Tags, parameters and units, which are the same everywhere.</summary>
    [GeneratedRegex(@"<[^>]*>|\[[^\]]*\]|\b[kMGT]B\b")] private static partial Regex Mark();
    [GeneratedRegex("[A-Za-z]{2,}")] private static partial Regex Word();
}
