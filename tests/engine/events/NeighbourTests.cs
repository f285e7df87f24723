namespace Engine.Tests;

public sealed class NeighbourTests
{
    /// <summary>Each letter fills its rectangle in the drawing, and a small one stands on a larger one. The arrows tell where each of them leads, and "." that nothing lies there.</summary>
    [Theory]
    // Two halves: what stands beside wins over what is nearer but lower.
    [InlineData("AAAA  BBBB|AAAA  BBBB|AAAA  BBBB|   CC     |DDDD  EEEE", "A>B B<A A>B A^. AvC CvD D>E E^B B>.")]
    // A wide row ends above two buttons: it stands over them, not beside.
    [InlineData("RRRRRRRRRRRR|RRRRRRRRRRRR|            |AAA      BBB", "A>B B<A A^R B^R A<.")]
    // Rows with a button each: from button to button, from row to row, and from the row to its button and back.
    [InlineData("RRRRRRRRaaaR|RRRRRRRRaaaR|            |SSSSSSSSbbbS|SSSSSSSSbbbS", "RvS avb b^a R>a a<R S^R a>.")]
    // The row between has no button.
    [InlineData("RRRRRRRRaaaR|            |SSSSSSSSSSSS|            |TTTTTTTTbbbT", "avS S^R SvT RvS b^S")]
    // The far end of a line comes before what stands just below.
    [InlineData("A            B|  CCC         |  CCC         ", "B<A A>B Cv. C^A AvC")]
    // The last one of a line has nobody beside it, though the line above reaches further.
    [InlineData("CCCC  DDDDDDDD|              |AAAA  BBBB    ", "B>. B^D A>B A^C")]
    // The way out in the corner lies above the last button of a row, not to the right of it.
    [InlineData("           X|            |AAAA  BBBB  ", "B>. B^X XvB A>B X<.")]
    // A column beside a list: it stays among its own.
    [InlineData("AAAA  R|AAAA  S|AAAA  T|      U|BBBB  V|BBBB  W", "AvB B^A A>S B>V R<A U<A Wv.")]
    // Words that only tell something, here w, and what stands beside the whole page, here z, are passed over where anything else stands in the line, or nearer in another one.
    [InlineData("zz        A|zz  BB     |zz         |zz  w    CC|zz        D", "A<B C<w D<z")]
    public void ArrowsLeadToWhatOneSees(string drawing, string expected)
    {
        const float Width = 20, Height = 40;
        var lines = drawing.Split('|');
        var names = drawing.Where(char.IsLetter).Distinct().Order().ToList();
        var places = names.ConvertAll(name =>
        {
            var cells = (from y in Enumerable.Range(0, lines.Length) from x in Enumerable.Range(0, lines[y].Length) where lines[y][x] == name select (X: x, Y: y)).ToList();
            return Rect.MinMax(new(cells.Min(it => it.X) * Width, -(cells.Max(it => it.Y) + 1) * Height), new((cells.Max(it => it.X) + 1) * Width, -cells.Min(it => it.Y) * Height));
        });
        Assert.Equal(expected, string.Join(' ', expected.Split(' ').Select(way =>
        {
            var from = places[names.IndexOf(way[0])];
            var by = way[1] switch { '>' => Vector2.UnitX, '<' => -Vector2.UnitX, '^' => Vector2.UnitY, _ => -Vector2.UnitY };
            return $"{way[..2]}{(Neighbours.Find(places, from, by, i => names[i] is 'w' or 'z') is >= 0 and var at ? names[at] : '.')}";
        })));
    }
}
