/*
 * Pins the edge behaviour of the small value types and helpers: levels, progress over segments,
 * nullable references, enumerations, texts and the random generator. Each test builds its own
 * values and shares no state with the others. Expected numbers are exact, so a change in rounding,
 * in equality or in how many random words a call draws shows up here.
 */
namespace KalnCore.Tests;

public class ValueTests
{
    [Fact]
    public void LevelsStartAtOne()
    {
        Assert.Equal("n", Assert.Throws<ArgumentOutOfRangeException>(() => new Level(0)).ParamName);
        // The lower bound holds for arithmetic too: 1 - 1 would give 0, which the constructor
        // refuses.
        Assert.Throws<ArgumentOutOfRangeException>(() => new Level(1) - 1);
        Assert.Throws<ArgumentOutOfRangeException>(() => Level.CreateValidOrLockedLevel(-1));
        Assert.Throws<InvalidOperationException>(() => Level.CreateLocked().ToZeroBasedIndex());
        Assert.True(Level.CreateLocked() < new Level(1));
        Assert.Equal(0, new Level(1).ToZeroBasedIndex());
    }

    private class Hero
    {
        public Level Level { get; set; }
        public Level? Next { get; set; }
    }

    /// <summary>
    /// Digits in quotes are read as a number, while unreadable text, or null for the non-nullable
    /// property, gives 0 instead of an exception. A missing Next stays null. Writing back gives
    /// bare numbers and names both properties.
    /// </summary>
    [Theory]
    [InlineData("""{"Level":7,"Next":8}""", 7, 8)]
    [InlineData("""{"Level":"7","Next":null}""", 7, null)]
    [InlineData("""{"Level":"none","Next":0}""", 0, 0)]
    [InlineData("""{"Level":null}""", 0, null)]
    public void ReadsLevels(string json, int level, int? next)
    {
        var hero = Json.DeserializeObject<Hero>(json, "hero")!;
        Assert.Equal(level, hero.Level.GetValue());
        Assert.Equal(next, hero.Next?.GetValue());
        Assert.Equal($$"""{"Level":{{level}},"Next":{{next?.ToString() ?? "null"}}}""", Json.SerializeObject(hero));
    }

    /// <summary>Segments of 3, 5 and 2.</summary>
    [Theory]
    [InlineData(3, true, 1, 0, false)]
    [InlineData(3, false, 0, 3, false)]
    [InlineData(10, false, 2, 2, true)]
    [InlineData(12, true, 2, 4, false)]
    [InlineData(-1, true, 0, -1, false)]
    public void FindsTheSegmentOfATotal(int total, bool includeLevelUp, int level, int progress, bool finished)
    {
        var model = new MultiLevelProgressionModel([3, 5, 2]);
        // The flag matters when a total exactly fills a segment: 3 is the start of level 1 with
        // it, and a full level 0 without. A surplus stays in the last segment: 12 - 3 - 5 = 4.
        var position = model.GetCurrentProgression(total, includeLevelUp);
        Assert.Equal($"progressOnLevel: {progress}, level: {level}", position.ToString());
        Assert.Equal(finished, model.IsFinished(position));
        // Totals outside the range aren't clamped, so even -1 and 12 survive the way there and
        // back.
        Assert.Equal(total, model.GetTotalProgress(position));
        Assert.Equal(10, model.GetTotalSize());
    }

    [Fact]
    public void AMissingReferenceEqualsAnEmptyOne()
    {
        NullableRef<string>? missing = null;
        NullableRef<string> empty = new(null);
        Assert.True(missing == empty && empty == NullableRef<string>.Null && missing == NullableRef<string>.Null);
        Assert.False(missing.HasValue() || empty.HasValue());
        Assert.Equal("String?(null)", empty.ToString());
        // The selector throws, so this passes only if an empty reference skips it.
        Assert.Null(empty.Select<string, string>(_ => throw new InvalidOperationException()));
        Assert.Equal("x", missing.Or("x"));

        // The copy has the same text but is another object, which shows that two references are
        // equal by identity and not by content.
        string text = "a", copy = new(['a']);
        Assert.True(new NullableRef<string>(text) == new NullableRef<string>(text));
        Assert.False(new NullableRef<string>(text) == new NullableRef<string>(copy));
        Assert.Throws<InvalidCastException>(() => empty.Equals((object)"a"));
    }

    /// <summary>
    /// Last has all bits set. Enum.GetValues orders by unsigned value, which puts -1 after B.
    /// </summary>
    [Flags]
    private enum Flags { None, A, B, Last = -1 }

    [Fact]
    public void Enumerations()
    {
        Assert.Equal(Flags.B, Flags.A.NextValueOrFirst());
        Assert.Equal(Flags.None, Flags.Last.NextValueOrFirst());
        // 7 isn't a declared value, so there is no next one and the first is returned.
        Assert.Equal(Flags.None, ((Flags)7).NextValueOrFirst());
        Assert.True((Flags.A | Flags.B).HasValue(Flags.B));
        Assert.True(Flags.A.HasValue(Flags.None));
        Assert.Contains("was expecting", Assert.Throws<ArgumentException>(() => Flags.A.HasValue(Flags.A | Flags.B)).Message);
        Assert.Throws<ArgumentException>(() => Flags.A.HasValue(DayOfWeek.Monday));
        Assert.False(EnumExt.TryParse("C", out Flags flag));
        Assert.Equal(Flags.None, flag);
    }

    [Fact]
    public void Texts()
    {
        Assert.Equal(3, "a,b,c".NthIndexOf(0, ',', 2));
        Assert.Equal(-1, "a,b,c".NthIndexOf(0, ',', 3));
        Assert.Throws<ArgumentOutOfRangeException>(() => "a".NthIndexOf(0, ',', 0));
        Assert.Equal("""{"a":1,"b":2}""", """{"a":1,"replay":"xyz","b":2}""".StripJsonStringField("replay"));
        // The only field has no neighbouring comma to go with it, and the text stays as it is.
        Assert.Equal("""{"replay":"xyz"}""", """{"replay":"xyz"}""".StripJsonStringField("replay"));
        Assert.Equal("1.5 kB", MemorySizeFormatter.GetReadableSize(1536, "{0:0.##}"));
        Assert.Equal("1023 B", MemorySizeFormatter.GetReadableSize(1023, "{0:0.##}"));
        // TB is the largest unit: 5 * 2^50 bytes are 5 * 1024 TB.
        Assert.Equal("5120 TB", MemorySizeFormatter.GetReadableSize(5UL << 50, "{0:0.##}"));
    }

    private class Generator(int seed) : MersenneTwister(seed)
    {
        public uint Word() => NextWord();
    }

    [Fact]
    public void DrawsTheReferenceSequence()
    {
        var generator = new Generator(5489);
        Assert.Equal(3499211612, generator.Word());
        // One word is drawn before the loop and 9998 in it, so the next is the 10,000th, the usual
        // check value of MT19937 for seed 5489.
        for (int i = 2; i < 10_000; i++) generator.Word();
        Assert.Equal(4123659995, generator.Word());
    }

    [Fact]
    public void DrawsIntegersBelowABound()
    {
        // Runs in step with the generator under test, so each expected number can be computed from
        // the raw word behind it.
        var words = new Generator(5489);
        var numbers = new IntBasedMersenneTwister(0);
        numbers.Initialize(5489);
        // A bound of 2 takes the top bit of the word: 3499211612 is above 2^31, which gives 1.
        Assert.Equal((int)(words.Word() >> 31), numbers.Next(2));
        Assert.Equal(0, numbers.Next(1));
        // Next(1) can only return 0 but still uses up a word; without this draw the two generators
        // would be out of step.
        words.Word();
        Assert.Equal((int)(words.Word() >> 1) % 10, numbers.Next(10));
        for (int i = 0; i < 1000; i++) Assert.InRange(numbers.Next(-3, 4), -3, 3);
    }
}
