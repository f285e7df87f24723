/*
 * Checks how terms become texts: lookup, parameters, change of language, variants for keys and
 * plural forms. Terms is static, so the tests that look up texts first call Terms.Start with a
 * table of their own. Localize writes the text of its term into the TextLabel beside it, taking
 * values from TermParameters on the same object and from the global providers.
 */
namespace Engine.Tests;

public class TermTests
{
    private sealed class Provider(string name, string value) : ITermParameters
    {
        public string? Get(string asked) => asked == name ? value : null;
    }

    private static TermTable Table(string language, params (string Key, string Text)[] texts)
    {
        var table = new TermTable { Language = language };
        foreach (var (key, text) in texts) table.Texts[key] = text;
        return table;
    }

    [Fact]
    public void ATextForKeysIsReadOnlyWhileTheyAreUsed()
    {
        using var world = new World(new(540, 960));
        Terms.Start(Table("en", ("UI/Go", "Click"), ("UI/Go-KEYS", "Press Enter"), ("UI/Stay", "Wait")));
        var labels = new[] { "UI/Go", "UI/Stay" }.Select(term => new SceneObject(term, typeof(TextLabel), typeof(Localize)).Get<Localize>()!).ToList();
        foreach (var label in labels) label.Term = label.SceneObject.Name;
        labels[1].Label.Text = "by hand";
        List<string> read = [];
        foreach (var isByKeys in (bool[])[true, false])
        {
            Terms.ForKeys = isByKeys;
            read.AddRange(labels.Select(it => it.Label.Text));
        }
        // The entry ending in "-KEYS" is used only while ForKeys is true. The second label keeps
        // its handwritten text through both switches.
        Assert.Equal(["Press Enter", "by hand", "Click", "by hand"], read);
    }

    [Fact]
    public void ALabelShowsItsTermWithParametersAndFollowsTheLanguage()
    {
        using var world = new World(new(540, 960));
        var (english, german) = (Table("en", ("UI/Won", "{[NAME]} won {[AMOUNT]} of {[EVENT]} {[UNKNOWN]}"), ("Units/Almoric", "Almoric {[RANK]}"), ("RawText", "{[TEXT]}")),
            Table("de", ("UI/Won", "{[AMOUNT]} für {[NAME]}"), ("Units/Almoric", "Almorik")));
        Terms.Start(english);
        Assert.Equal("en", Terms.Language);
        Terms.Providers.AddRange([new Provider("EVENT", "the fair"), new Provider("AMOUNT", "nothing"), new Provider("RANK", "III")]);

        var thing = new SceneObject("Title", typeof(TextLabel), typeof(Localize), typeof(TermParameters), typeof(TermParameters));
        var (title, label) = (thing.Get<Localize>()!, thing.Get<TextLabel>()!);
        var holders = thing.GetInChildren<TermParameters>();
        // A value that is itself a term is translated too: "Units/Almoric" gives "Almoric
        // {[RANK]}", and the provider of RANK makes it "Almoric III".
        holders[0].Set("NAME", "Units/Almoric");
        Assert.Equal("", label.Text);
        holders[1].Set("AMOUNT", "5");
        title.Term = "UI/Won";
        // The object's own AMOUNT wins over the provider's "nothing", and a name that nobody knows
        // stays as written.
        Assert.Equal("Almoric III won 5 of the fair {[UNKNOWN]}", label.Text);
        // With translate the label shows the new value at once, without setting the term again.
        holders[1].Set("AMOUNT", "6", translate: true);
        Assert.StartsWith("Almoric III won 6", label.Text);
        title.Term = "";
        // An empty term is ignored.
        Assert.Equal("UI/Won", title.Term);

        List<string> heard = [];
        Terms.LanguageSwitched += code => heard.Add($"{code} {label.Text[..7]}");
        Terms.Language = "de";
        // A language without a table is refused, and the old one stays.
        Assert.Equal("en", Terms.Language);
        Terms.Start(german);
        Terms.Language = "de";
        // Listeners are called before the labels change: this one still saw the English "Almoric",
        // not "6 für A".
        Assert.Equal("de Almoric", Assert.Single(heard));
        Assert.Equal("6 für Almorik", label.Text);

        // What a player typed is shown as it is, and a text written by hand stays.
        holders[0].Set("TEXT", "{[RANK]} <b>");
        Terms.Language = "en";
        title.Term = "RawText";
        Assert.Equal("{[RANK]} <b>", label.Text);
        label.Text = "by hand";
        thing.SetActive(false);
        thing.SetActive(true);
        Assert.Equal("by hand", label.Text);
    }

    [Fact]
    public void LookingUpSaysWhatIsMissingButALabelShowsItInWords()
    {
        using var world = new World(new(540, 960));
        Terms.Start(Table("en", ("A", "a {[X]}")));
        Terms.Providers.Add(new Provider("X", "A"));                      // leads to itself
        // Keys are matched with their case.
        Assert.False(Terms.TryGet("a", out _));
        Assert.True(Terms.TryGet("A", out var text));
        // Parameters are filled in only when globals is asked for.
        Assert.Equal("a {[X]}", text);
        Assert.True(Terms.TryGet("A", out text, globals: true));
        // X leads back to A, so each round adds another "a". The call still returns, which shows
        // that the nesting has a limit.
        Assert.StartsWith("a a a", text);
        Assert.True(Terms.Has("A"));
        var thing = new SceneObject("Title", typeof(TextLabel), typeof(TermParameters), typeof(Localize));
        thing.Get<TermParameters>()!.Set("AMOUNT", "3");
        thing.Get<Localize>()!.Term = "UI/BattlePass_LevelsLeft";
        // For a missing term the label uses the part after the slash, split at capitals and
        // underscores, and adds the parameter's value.
        Assert.Equal("Battle Pass Levels Left 3", thing.Get<TextLabel>()!.Text);
        Terms.WarnsOfMissed = true;
        Assert.Equal("No translation: UI/BattlePass_LevelsLeft", thing.Get<TextLabel>()!.Text);
    }

    /// <summary>
    /// The amounts sit where simple rules fail: Russian 21 counts like 1 but 12 does not count like
    /// 2, French takes 0 as singular, and Japanese has one form even for 1.
    /// </summary>
    [Theory]
    [InlineData("en", 1, PluralKind.One)]
    [InlineData("en", 0, PluralKind.Other)]
    [InlineData("fr", 0, PluralKind.One)]
    [InlineData("ru", 21, PluralKind.One)]
    [InlineData("ru", 12, PluralKind.Many)]
    [InlineData("pl", 22, PluralKind.Few)]
    [InlineData("cs", 3, PluralKind.Few)]
    [InlineData("ar", 2, PluralKind.Two)]
    [InlineData("ja", 1, PluralKind.Other)]
    public void PluralsFollowTheLanguage(string language, int amount, PluralKind kind) => Assert.Equal(kind, Terms.Plural(language, amount));
}
