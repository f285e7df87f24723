/*
 * Tests the news from the page down to the reader of its texts. The first two tests tap through
 * real pages and look at badges, buttons and the posts the manager returns. The third one replaces
 * the command executor with a recorder to see where a headline leads, and the last one turns
 * pieces of HTML into blocks and compares them as one line of text.
 */
using Engine;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class NewsTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    [Fact]
    public void WhoeverOpensTheNewsHasSeenThemAndComesBackStepByStep()
    {
        var menus = new NewsPages().Begin(NewsPages.List);
        var (page, badges) = (menus.doduvAdoScreen.Get()!, menus.Player.ImprovementCalculator);
        _world.Wait();
        // Opening the list is enough to clear the badge, before any post has been opened.
        Assert.Equal(0, badges.GetForNewsfeed().amount);

        _world.Tap("UI/News_Read");
        // The button to read is gone while a post is open, and back again with the list. That
        // tells the two steps apart without asking the page for its state.
        Assert.Empty(Taps.Buttons("UI/News_Read"));
        page.HandleOnBackButtonPressed();
        _world.Wait();
        Assert.Single(Taps.Buttons("UI/News_Read"));
        // The list is open again by now, so this second step back closes the page.
        page.HandleOnBackButtonPressed();
        _world.Wait();
        Assert.True(page.IsHidden());

        // Home goes on where it was when a post was opened there.
        menus.viewCommandExecutor.ToDoduvAdo("legend");
        _world.Wait();
        page.HandleOnBackButtonPressed();
        _world.Wait();
        // A post opened straight from home has no list behind it, so a single step back closes the
        // page.
        Assert.Equal((true, ScreenType.Home), (page.IsHidden(), menus.navigation.GetCurrentScreen()));
    }

    [Fact]
    public void WhoMayReadWhatIsNotOutYetChoosesIt()
    {
        NewsPages pages = new();
        var menus = pages.Begin(NewsPages.Empty);
        _world.Wait();
        Assert.Empty(Taps.Buttons("UI/News_Active"));
        // The toggle only offers the choice. The post lies far in the future and stays out of the
        // list until the button is tapped, and a second tap takes it out again.
        pages.Player.Settings.SetFeatureToggle(FeatureToggle.AllowPreviewNewsfeed, true);
        ((LocalNews)menus.Player.NewsfeedManager).Take([new() { id = "later", date = "2100-01-01" }]);
        _world.Wait();
        Assert.Empty(menus.Player.NewsfeedManager.GetBlogPosts());
        _world.Tap("UI/News_Active");
        Assert.Single(menus.Player.NewsfeedManager.GetBlogPosts());
        _world.Tap("UI/News_Active");
        Assert.Empty(menus.Player.NewsfeedManager.GetBlogPosts());
    }

    [Fact]
    public void AHeadlineLeadsToItsPostOrItsOwnWords()
    {
        List<string> opened = [];
        // Each command is written down as its name, its first argument and the name of the
        // headline if the second argument is one. Commands with fewer than two arguments would
        // fail here.
        var commands = Answers.Create<IViewCommandExecutor>((operation, arguments) =>
        {
            opened.Add($"{operation} {arguments[0]}/{(arguments[1] as HeadlineDTO)?.name}");
            return null;
        });
        // News without a post pass the headline itself on, which gives "/words". A headline with a
        // post passes only its id, which gives "post/". The other kind of data and null open
        // nothing, so two entries are left of four calls.
        foreach (IHeadlineData? data in (IHeadlineData?[])[new NewsItemData(), new DoduvAdoHeadlineData("post"), new ActionableItemData(), null])
            new PointsOfInterest(null!, commands, _ => true).Open(new() { name = "words", data = data });
        Assert.Equal(["ToDoduvAdo /words", "ToDoduvAdo post/"], opened);
    }

    /// <summary>
    /// The blocks are joined with a bar, and list items read as depth, number and text. In the
    /// second case a and c are 1 and 2 of the outer list, while b is at depth 2 with number 0, as
    /// its list is not numbered. Tags left open are closed by what follows or by the end. A bracket
    /// that is part of the text gets a carriage return behind it, so that labels do not take it for
    /// a mark.
    /// </summary>
    [Theory]
    [InlineData("<h2>A &amp; B</h2><p>one\n  two<br>three</p>", "2 A & B|one two\nthree")]
    [InlineData("<ol><li>a<ul><li>b</li></ul></li><li>c</ol>d", "1.1 a|2.0 b|1.2 c|d")]
    [InlineData("<table><tr><th>Day<th>Gift<tr><td> 1</td> <td>gold</td></tr></table>", "Day · Gift|1 · gold")]
    [InlineData("<p>a <b>b", "a <style=KEY>b</style>")]
    [InlineData("<p><a href='https://kaln.test/?a=1&amp;b=\">'>go</a></p>", "[https://kaln.test/?a=1&b=%22%3E] go")]
    [InlineData("<p>or <a href=game:Shop>go</a></p>", "or <style=Trait><link=url:game:Shop>go</link></style>")]
    // What would run somewhere is left out, and what looks like a mark of labels stays text.
    [InlineData("a<script>alert('</p>')</script><!-- <p>b --><a href=\"javascript:x\">c</a><a href=\"file:///etc\">d</a><p onclick=e>&lt;b&gt; 1 < 2", "acd|<\rb> 1 <\r 2")]
    [InlineData("<style>p{}", "")]
    [InlineData("<img src=\"a.png\"><p> </p><img>", "(a.png)")]
    public void PagesAreReadWithoutTrust(string html, string expected) => Assert.Equal(expected, string.Join('|', HtmlReader.Read(html).Select(block => block switch
    {
        HtmlHeading it => $"{it.Level} {it.Text}",
        HtmlItem it => $"{it.Depth}.{it.Number} {it.Text}",
        HtmlParagraph it => it.Text,
        HtmlLink it => $"[{it.Address}] {it.Text}",
        HtmlPicture it => $"({it.Source})",
        _ => "?",
    })));
}
