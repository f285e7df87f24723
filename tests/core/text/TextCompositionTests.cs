/*
 * Checks how TextComposition builds a text out of term references, parameters and small functions.
 * The rows of the main theory go through GetCompositeText, which gets the named values, the
 * functions and Translate as its callback. Translate looks terms up in _texts, whose entries refer
 * to one another.
 */
namespace KalnCore.Tests;

public class TextCompositionTests
{
    private static readonly Dictionary<string, string> _texts = new()
    {
        ["UI/Won"] = "{WHO} won [term:UI/Amount&AMOUNT=5]", ["UI/Amount"] = "{[AMOUNT]} times", ["UI/Nested"] = "<[term:UI/Won]>", ["UI/Loop"] = "x[term:UI/Loop]",
    };

    /// <summary>
    /// A term may carry parameters itself, so they are filled in before the lookup. Null means an
    /// unknown term: in the Missing row that reference stays as written, and so does the known one
    /// after it.
    /// </summary>
    private static string? Translate(string term, IStringReplaceParameters? parameters) =>
        _texts.TryGetValue(TextComposition.ReplaceAllParameters(term, parameters)!, out var text) ? TextComposition.ReplaceAllParameters(text, parameters) : null;

    [Theory]
    [InlineData("UI/Nested", "<Neth won 5 times>")]                              // inline values come before the caller's
    [InlineData("term:UI/Amount&AMOUNT=7", "7 times")]
    [InlineData("[term:UI/Missing] [term:UI/Amount]", "[term:UI/Missing] [term:UI/Amount]")]
    [InlineData("a } {WHO}", "a } {WHO}")]
    [InlineData("{NOBODY} and {[WHO]}\\n!", "{NOBODY} and Neth\n!")]
    [InlineData("{eval:has(gold)?rich:poor} {eval:has(gems)} {eval:broken}", "rich FALSE {eval:broken}")]
    [InlineData("{SELF}", "{SELF}")]                                             // what somebody typed may name itself
    [InlineData("UI/Loop", "")]
    public void TextsArePutTogether(string text, string expected)
    {
        StringReplaceParameters named = new();
        named.AddParameter("WHO", "Neth");
        // The value names itself twice, so replacing until no name is left would never end.
        named.AddParameter("SELF", "{SELF}{SELF}");
        named.AddOrReplaceParameter("AMOUNT", 3);
        FunctionalStringReplaceParameters functions = new(new NullLogger());
        // The answer is "True" or "False" and picks the part before or after the colon.
        functions.StringFunctions["has"] = what => $"{what == "gold"}";
        Assert.Equal(expected, TextComposition.GetCompositeText(text, new CompositeStringReplaceParameters(named, functions), Translate));
    }

    [Theory, InlineData("[term:a]", "a"), InlineData("words", "words"), InlineData("[term:", "[term:")]
    public void AReferenceGivesItsTerm(string text, string expected) => Assert.Equal(expected, TextComposition.ExtractTerm(text));
}
