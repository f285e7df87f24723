/*
 * Checks how RichText turns tagged text into plain characters, with a style for each, and into
 * lists of links and pictures. Look shortens a style to one letter, so a whole text can be
 * compared as a string.
 */
namespace Engine.Tests;

public class RichTextTests
{
    /// <summary>
    /// Unknown tags and sizes that cannot be read stay in the text, while an unknown style is
    /// removed without effect.
    /// </summary>
    [Theory]
    [InlineData("a<b>b</b>c", "abc", "-b-")]
    [InlineData("<color=red>a<color=#00FF00>b</color>c</color>d", "abcd", "rgr-")]
    [InlineData("<b>a<color=red>b</b>c</color>d", "abcd", "bR r-")]                     // tags may end in any order
    [InlineData("<uppercase>left </uppercase>5h<uppercase> now</uppercase>", "LEFT 5h NOW", null)]
    [InlineData("</uppercase>5h<uppercase>", "5h", null)]
    [InlineData("<size=150%>a</size>b", "ab", "l-")]
    [InlineData("a < b > c <unknown> <size=big>d", "a < b > c <unknown> <size=big>d", null)]
    [InlineData("<style=\"Test_Trait\">a</style>b", "ab", "r-")]
    [InlineData("<style=No_such_style>a</style>", "a", "-")]
    public void TagsChangeTheLettersBetweenThem(string text, string shown, string? looks)
    {
        TextStyle.Define("Test_Trait", new(Color: new(1, 0, 0)));
        var rich = new RichText();
        rich.Read(text, true);
        Assert.Equal(shown, string.Concat(rich.Characters.Select(char.ConvertFromUtf32)));
        if (looks != null) Assert.Equal(looks.Replace(" ", ""), string.Concat(rich.Styles.Select(Look)));
        // With tags switched off each character stays.
        rich.Read(text, false);
        Assert.Equal(text.Length, rich.Characters.Count);
    }

    /// <summary>
    /// Colour is asked first: R is bold and coloured, r has some red, g has none.
    /// </summary>
    private static char Look(TextStyle s) => s.Color is { } c ? s.Bold ? 'R' : c.R > 0 ? 'r' : 'g' : s.Bold ? 'b' : s.Size > 1 ? 'l' : '-';

    [Fact]
    public void LinksAndPicturesKeepTheirPlaces()
    {
        var rich = new RichText();
        rich.Read("x<link=\"trait_tooltip:Summon\">ab</link> <sprite=gold><link=url:Web>c", true);
        // The end is exclusive, and a link that is never closed runs to the end of the text. The
        // picture takes one place, marked -1.
        Assert.Equal([("trait_tooltip:Summon", 1, 3), ("url:Web", 5, 6)], rich.Links);
        Assert.Equal(-1, rich.Characters[4]);
        Assert.Equal(["gold"], rich.Pictures);
    }
}
