/*
 * Checks how a TextLabel breaks, orders, measures, aligns and cuts its text, and how it finds
 * links and fonts. Start builds a world with a canvas and one label; the caller owns that world
 * and has to dispose it. Most tests then change a property and read Glyphs, DrawnSize or
 * PreferredSize straight away, without a step, so the layout has to follow each change when it is
 * asked for. Y grows upwards, and positions count from the middle of the label.
 */
namespace Engine.Tests;

public class LabelTests
{
    private static (World World, TextLabel Label) Start(string text, float width, float height, float size = 20)
    {
        var world = new World(new(540, 960));
        var canvas = new SceneObject("Canvas", typeof(Canvas));
        var label = new SceneObject("Label").Add<TextLabel>();
        label.Transform.SetParent(canvas.Transform, false);
        label.RectTransform.SizeDelta = new(width, height);
        (label.FontSize, label.Text) = (size, text);
        return (world, label);
    }

    /// <summary>The text as it stands in its lines.</summary>
    private static string Lines(TextLabel label)
    {
        // Letters of one line share the same lower edge, which is what groups them. Line ends are
        // left out, so an empty line vanishes: "Two\n\nFour" gives "Two|Four".
        var lines = label.Glyphs.Where(g => g.Text != "\n").GroupBy(g => g.Min.Y).Select(l => string.Concat(l.Select(g => g.Text)).TrimEnd());
        return string.Join('|', lines);
    }

    /// <summary>
    /// A word wider than the line is cut anywhere, and a hyphen allows a break only where the whole
    /// word does not fit. Digit groups hold together, as in "1 000 000", but "1 1000" is two
    /// numbers and may part. A minus, a percent sign and a multiplication stay with their numbers.
    /// </summary>
    [Theory]
    [InlineData("Ten small words go into lines of equal width here", "Ten small|words go into|lines of equal|width here")]
    [InlineData("One\nTwo\n\nFour", "One|Two|Four")]
    [InlineData("Donaudampfschifffahrtsgesellschaft", "Donaudampfsch|ifffahrtsgesells|chaft")]
    [InlineData("Very well-known sea-salt", "Very well-|known sea-salt")]
    [InlineData("Well-known half-way rules", "Well-known|half-way rules")]
    [InlineData("Zones won 1 000 000 points", "Zones won|1 000 000|points")]
    [InlineData("Zones of part 1 1000 points", "Zones of part 1|1000 points")]
    [InlineData("Flames burn: -10% health", "Flames burn:|-10% health")]
    [InlineData("Nun stehen 10 % mehr zu", "Nun stehen|10 % mehr zu")]
    [InlineData("Guards bring 3 × 25 gold", "Guards bring|3 × 25 gold")]
    public void LinesBreakBetweenWords(string text, string expected)
    {
        var (world, label) = Start(text, 130, 200);
        using var _ = world;
        Assert.Equal(expected, Lines(label));
        Assert.InRange(label.DrawnSize.X, 30, 130);
        label.Wrap = false;
        // Without wrapping only the line ends in the text count. Empty pieces are removed because
        // Lines drops empty lines too.
        Assert.Equal(text.Split('\n', StringSplitOptions.RemoveEmptyEntries).Length, Lines(label).Split('|').Length);
    }

    /// <summary>Read from left to right, as they stand.</summary>
    [Theory]
    [InlineData("Dan", "Dan")]
    [InlineData("שלום", "םולש")]
    [InlineData("From שלום 42 דן (x)", "From ןד 42 םולש (x)")]
    [InlineData("שלום struck it", "םולש struck it")]
    [InlineData("שלום Dan 7", "Dan 7 םולש")]
    [InlineData("سلام", "ملاس")]
    public void LettersThatRunFromRightToLeftStandSo(string text, string expected)
    {
        var (world, label) = Start(text, 500, 40);
        using var _ = world;
        // Where two letters begin at the same place, the wider one is taken first.
        Assert.Equal(expected, string.Concat(label.Glyphs.OrderBy(g => g.Min.X).ThenByDescending(g => g.Max.X).Select(g => g.Text)));
        var width = label.DrawnSize.X;
        (label.Wrap, label.Ellipsis) = (false, true);
        (label.RectTransform.SizeDelta, label.Text) = (new(width, 40), text + text + text);
        // Three times the text in the width of one has to be cut to fit, yet at least half of the
        // width stays in use.
        Assert.InRange(label.DrawnSize.X, width / 2, width + 0.1f);
    }

    [Fact]
    public void ALayoutGivesALabelTheHeightOfItsWrappedText()
    {
        var (world, label) = Start("Ten small words go into lines of equal width here", 130, 0);
        using var _ = world;
        // A width of 0 means no wrapping, so this is the height of one line.
        var one = label.PreferredFor("Ag", 0).Y;
        // At a width of 130 the text takes four lines. The preferred width below is still that of
        // the unwrapped text.
        Assert.Equal(one * 4, label.PreferredSize.Y, 2);
        Assert.Equal(one, label.PreferredFor(label.Text, 0).Y, 2);
        Assert.True(label.PreferredSize.X > 300);
        // A label that is switched off must still measure its new text.
        label.SceneObject.SetActive(false);
        label.Text = "Short";
        Assert.Equal(one, label.PreferredSize.Y, 2);
    }

    [Fact]
    public void LinesCanStandCloserAndASizeThatIsSetIsTheOneThatIsSeen()
    {
        var (world, label) = Start("One\nTwo\nThree", 300, 300);
        using var _ = world;
        var (one, usual) = (label.PreferredFor("Ag", 0).Y, label.PreferredSize.Y);
        label.LineSpacing = 0.8f;
        // Spacing counts only between lines: three lines need 1 + 2 * 0.8 = 2.6 heights, and a
        // single line stays as it was.
        Assert.Equal(one * 2.6f, label.PreferredSize.Y, 1);
        Assert.Equal(one * 2.6f, label.DrawnSize.Y, 1);
        Assert.Equal(one, label.PreferredFor("Ag", 0).Y, 2);
        (label.MinSize, label.MaxSize, label.LineSpacing) = (8, 20, 1);
        label.FontSize = 40;
        // A size set after the limits wins over them: 40 is shown although MaxSize is 20, twice
        // the usual height.
        Assert.Equal(usual * 2, label.DrawnSize.Y, 1);
    }

    [Fact]
    public void SizeAdaptsBetweenItsLimitsAndWhatIsLeftOverIsCut()
    {
        var (world, label) = Start("Ten small words go into lines of equal width here", 130, 40);
        using var _ = world;
        (label.MinSize, label.MaxSize) = (8, 30);
        Assert.InRange(label.DrawnSize.Y, 20, 40);
        // The height of a letter's box stands in for the font size that was chosen.
        var size = label.Glyphs[0].Max.Y - label.Glyphs[0].Min.Y;
        label.RectTransform.SizeDelta = new(400, 80);
        Assert.True(label.Glyphs[0].Max.Y - label.Glyphs[0].Min.Y > size * 1.5f);

        // A MaxSize of 0 turns the fitting off, so the text is back at its own size, and only two
        // of its four lines fit into a height of 50.
        label.MaxSize = 0;
        label.RectTransform.SizeDelta = new(130, 50);
        label.Ellipsis = true;
        Assert.Equal("Ten small|words go into", Lines(label));
        Assert.True(label.DrawnSize.X <= 130 && label.DrawnSize.Y <= 50);
        label.Text = "Fits";
        Assert.Equal("Fits", Lines(label));
    }

    [Theory]
    [InlineData(Align.UpperLeft, -100, 50)]
    [InlineData(Align.MiddleCenter, 0, 0)]
    [InlineData(Align.LowerRight, 100, -50)]
    public void TextStandsWhereItIsToldTo(Align align, float x, float y)
    {
        var (world, label) = Start("AAA", 200, 100);
        using var _ = world;
        label.Alignment = align;
        var (min, max) = (label.Glyphs[0].Min, label.Glyphs[2].Max);
        // The values of Align run in rows of three: the remainder gives left, middle or right, the
        // quotient top, middle or bottom. In a box of 200 by 100 the edges lie at 100 and 50 on
        // either side of zero.
        Assert.Equal((x, y), (((int)align % 3) switch { 0 => min.X, 1 => MathF.Round((min.X + max.X) / 2, 2), _ => MathF.Round(max.X, 2) },
            ((int)align / 3) switch { 0 => max.Y, 1 => MathF.Round((min.Y + max.Y) / 2, 2), _ => MathF.Round(min.Y, 2) }));
    }

    [Fact]
    public void ALinkIsHitOnBothLinesThatItRunsOver()
    {
        var (world, label) = Start("Some words <link=\"tooltip:UI/Help\"><b>lead to a long</b> explanation</link> here", 130, 200);
        using var _ = world;
        world.Step();
        var link = Assert.Single(label.Links);
        // First counts shown letters, not tags: "Some words " has 11.
        Assert.Equal(("tooltip:UI/Help", "lead to a long explanation", 11), (link.Id, link.Text, link.First));
        var corners = new Vector3[4];
        foreach (var (word, hit) in new[] { ("lead", true), ("explanation", true), ("words", false), ("here", false) })
        {
            var span = label.Words.Single(w => w.Text == word);
            var middle = label.Transform.ToWorld(new((span.Min + span.Max) / 2, 0));
            // LinkAt takes a point on the screen, whose middle is (270, 480) at 540 by 960.
            var screen = new Vector2(middle.X, middle.Y) * 85 + new Vector2(270, 480);
            Assert.Equal(hit ? link : null, label.LinkAt(screen, null));
        }
        // Makes sure that the link really spans two lines, or the hits above would prove little.
        Assert.True(label.Words.Single(w => w.Text == "lead").Min.Y > label.Words.Single(w => w.Text == "explanation").Min.Y);
    }

    [Fact]
    public void NothingIsAllocatedWhileNothingChanges()
    {
        var (world, label) = Start("Some words <color=red>in red</color>", 130, 200);
        // Not named _ like elsewhere, because the loop below throws its values away into _.
        using var end = world;
        var quads = label.Quads.Corners.Count;
        // Each visible letter has four corners: 17 letters less 3 blanks make 14, so 56 corners.
        Assert.Equal((label.Text.Length - "<color=red></color>".Length - 3) * 4, quads);      // blanks need none
        long Allocated()
        {
            // Counts this thread only, so tests that run beside this one do not disturb it.
            var before = GC.GetAllocatedBytesForCurrentThread();
            for (var i = 0; i < 100; i++) _ = (label.PreferredSize, label.DrawnSize, label.Quads, label.Links);
            return GC.GetAllocatedBytesForCurrentThread() - before;
        }
        // The runtime itself may allocate while it warms up.
        Assert.Equal(0, Enumerable.Range(0, 10).Min(_ => Allocated()));
        label.Text = "Now other words";
        Assert.Equal(13 * 4, label.Quads.Corners.Count);
    }

    [Fact]
    public void AMissingFontGivesOneLineAndAnotherFont()
    {
        var (world, label) = Start("Text", 200, 100);
        using var _ = world;
        List<string> log = [];
        world.Logged += (_, text, _) => log.Add(text);
        label.Font = Font.Load("No such font.ttf");
        label.Font = Font.Load("No such font.ttf");
        // The same missing font is asked for twice but reported once.
        Assert.Equal("The font No such font.ttf cannot be used: there is no such file. Another one takes its place.", Assert.Single(log));
        Assert.NotEmpty(label.Quads.Corners);
        // Letters that a font lacks come from the fallbacks.
        label.Font = new Font("Icons", FontFileTests.Read("materialdesignicons-webfont.ttf"));
        Assert.InRange(label.Glyphs[0].Max.X - label.Glyphs[0].Min.X, 5, 15);
    }
}
