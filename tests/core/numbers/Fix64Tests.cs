/*
 * Checks the fixed-point number Fix64, a 64-bit integer whose low 32 bits are the fraction, so
 * that 1 is stored as 4294967296. Hand-picked cases pin the rounding, the limits and the text,
 * while CalculatesExactly compares random operands with BigInteger results. Many expected values
 * are raw integers, because a difference of one raw step would hardly show in decimals. The tables
 * at the end pin Pow, Log2 and Exp2 bit by bit, the last two with logarithms that have 64 fraction
 * bits in an Int128.
 */
using System.Numerics;

namespace KalnCore.Tests;

public class Fix64Tests
{
    /// <summary>
    /// The int converts implicitly and is scaled, so _one is 1L &lt;&lt; 32 in raw form, whereas
    /// Raw(1) is the smallest positive step, 2^-32.
    /// </summary>
    private static readonly Fix64 _min = Fix64.MinValue, _max = Fix64.MaxValue, _one = 1;

    private static Fix64 Raw(long raw) => Fix64.FromRaw(raw);

    /// <summary>
    /// A quotient goes to the nearest raw value and a tie goes away from zero: 2 / 3 is
    /// 2863311530.67 raw and becomes 2863311531, and half of Raw(1) becomes 1.
    /// </summary>
    [Fact]
    public void DividesToTheNearestValue()
    {
        Assert.Equal(3865470566, ((Fix64)9 / 10).Raw);
        Assert.Equal(2863311531, ((Fix64)2 / 3).Raw);
        Assert.Equal(-2863311531, ((Fix64)(-2) / 3).Raw);
        Assert.Equal(4294971591, ((Fix64)1000001 / 1000000).Raw);
        Assert.Equal(4294975886, ((Fix64)1000002 / 1000000).Raw);
        Assert.Equal(-9223362813421731151, (_min / ((Fix64)1000001 / 1000000)).Raw);
        Assert.Equal(-9223353590007133464, (_min / ((Fix64)1000002 / 1000000)).Raw);
        Assert.Equal(1, (Raw(1) / 2).Raw);
        Assert.Equal(-1, (Raw(1) / -2).Raw);
        // 30 / 100 is stored as 1288490189, slightly above 0.3, so the product is 300647710700
        // raw, 20 short of 70. The cast to int rounds down and gives 69.
        Assert.Equal(69, (int)((1 - (Fix64)30 / 100) * 100));
    }

    [Fact]
    public void StaysAtTheLimits()
    {
        Assert.Equal(_max, _max + _one);
        Assert.Equal(_min, _min - _one);
        Assert.Equal(_max, _one - _min);
        // The range reaches one raw step further below zero than above, so the exact negation of
        // the minimum does not fit.
        Assert.Equal(_max, -_min);
        Assert.Equal(_max, Fix64.Abs(_min));
        Assert.Equal(_max, _min * -1);
        Assert.Equal(_min, _max * -2);
        Assert.Equal(_min, _min / 1);
        Assert.Equal(_max, _min / -1);
        Assert.Equal(_min, _min / Fix64.Half);
        Assert.Equal(_max, Fix64.Ceiling(_max));
        Assert.Equal(_max, Fix64.Round(_max));
        // Division by zero does not throw; it gives the maximum whatever the sign of the dividend,
        // and for 0 / 0 too.
        foreach (var dividend in new[] { _min, -5, 0, 5, _max }) Assert.Equal(_max, dividend / 0);
    }

    [Theory]
    [InlineData(-1.5, -2, -2, -1, -2)]
    [InlineData(-0.5, -1, 0, 0, -1)]
    [InlineData(0.25, 0, 0, 1, 0)]
    [InlineData(0.5, 0, 0, 1, 1)]
    [InlineData(1.5, 1, 2, 2, 2)]
    [InlineData(2.5, 2, 2, 3, 3)]
    [InlineData(2.75, 2, 3, 3, 3)]
    [InlineData(3, 3, 3, 3, 3)]
    public void RoundsToWholeNumbers(double value, int down, int halfToEven, int up, int halfAwayFromZero)
    {
        // Quarters are exact in binary, so -1.5 is rebuilt as -6 / 4 without any rounding that
        // could spoil the ties.
        var number = (Fix64)(int)(value * 4) / 4;
        Assert.Equal(down, (int)number);
        Assert.Equal(down, Fix64.Floor(number));
        Assert.Equal(halfToEven, Fix64.Round(number));
        Assert.Equal(up, Fix64.Ceiling(number));
        Assert.Equal(halfAwayFromZero, Fix64.RoundAwayFromZero(number));
    }

    [Fact]
    public void RoundsToTwoDecimals()
    {
        Assert.Equal((Fix64)33 / 100, Fix64.RoundToHundredths((Fix64)1 / 3));
        // 0.125 is exact in binary and therefore a real tie, which goes to the even hundredth.
        Assert.Equal((Fix64)12 / 100, Fix64.RoundToHundredths((Fix64)125 / 1000));
    }

    /// <summary>Compares with exact integers of any size, over all magnitudes.</summary>
    [Fact]
    public void CalculatesExactly()
    {
        var random = new Random(7);
        var scale = BigInteger.One << 32;
        for (int i = 0; i < 50_000; i++)
        {
            // The shift by 0 to 62 bits keeps the sign and spreads the magnitudes; without it
            // nearly all operands would be huge.
            long a = random.NextInt64(long.MinValue, long.MaxValue) >> random.Next(63);
            long b = random.NextInt64(long.MinValue, long.MaxValue) >> random.Next(63);
            // Whole numbers are covered as well. A small b can become 0 here, which the division
            // below has to skip.
            if (i % 4 == 0) b = b >> 32 << 32;
            Assert.Equal(Saturate((BigInteger)a + b), (Raw(a) + Raw(b)).Raw);
            Assert.Equal(Saturate((BigInteger)a - b), (Raw(a) - Raw(b)).Raw);
            // The right shift of a BigInteger rounds toward negative infinity, so a product rounds
            // down, unlike a quotient: Raw(-1) * Raw(1) is -1 raw, not 0.
            Assert.Equal(Saturate((BigInteger)a * b >> 32), (Raw(a) * Raw(b)).Raw);
            if (b != 0)
            {
                // Doubling, adding 1 and halving rounds the magnitude to the nearest integer. For
                // a = 1 and b = 2L << 32 the doubled quotient is 1, and (1 + 1) / 2 gives 1. The
                // sign comes back afterwards, so ties go away from zero on both sides.
                var magnitude = (BigInteger.Abs(a) * scale * 2 / BigInteger.Abs(b) + 1) / 2;
                Assert.Equal(Saturate(magnitude * Math.Sign(a) * Math.Sign(b)), (Raw(a) / Raw(b)).Raw);
            }
            if (a < 0) continue;
            // The exact raw root is sqrt(a * 2^32). Doubled and squared, the two checks below say
            // that it lies within half a step of the result, without computing it. Zero is exempt
            // from the first, because (2 * 0 - 1) squared is 1.
            BigInteger root = Fix64.Sqrt(Raw(a)).Raw, square = a * scale * 4;
            Assert.True((2 * root - 1) * (2 * root - 1) <= square || root == 0, $"The root of {a} is too large");
            Assert.True((2 * root + 1) * (2 * root + 1) > square, $"The root of {a} is too small");
        }
        Assert.Equal(3, Fix64.Sqrt(9));
        Assert.Throws<ArgumentOutOfRangeException>(() => Fix64.Sqrt(-1));
    }

    private static long Saturate(BigInteger value) => (long)BigInteger.Clamp(value, long.MinValue, long.MaxValue);

    [Fact]
    public void WritesTheShortestTextThatTellsValuesApart()
    {
        Assert.Equal("0", Fix64.Zero.ToString());
        Assert.Equal("-0.5", (-Fix64.Half).ToString());
        Assert.Equal("100", ((Fix64)100).ToString());
        // One raw step is about 0.00000000023, so ten decimals tell neighbours apart and nine
        // would not.
        Assert.Equal("0.0000000002", Raw(1).ToString());
        Assert.Equal("0.9999999998", Raw((1L << 32) - 1).ToString());
        Assert.Equal("-2147483648", _min.ToString());
        Assert.Equal("2147483647.9999999998", _max.ToString());
    }

    [Fact]
    public void PowersOfLimitsAndWholeNumbers()
    {
        Assert.Equal(1, Fix64.Pow(0, 0));
        Assert.Equal(0, Fix64.Pow(0, 3));
        Assert.Equal(_max, Fix64.Pow(0, -1));
        Assert.Equal(1, Fix64.Pow(1, _max));
        Assert.Equal(1, Fix64.Pow(_max, 0));
        // 2^31 is one raw step above the maximum.
        Assert.Equal(_max, Fix64.Pow(2, 31));
        Assert.Equal(_max, Fix64.Pow(_max, _max));
        Assert.Equal(_max, Fix64.Pow(10, 10));
        Assert.Equal(1_000_000_000, Fix64.Pow(10, 9));
        Assert.Equal(0, Fix64.Pow(_max, _min));
        Assert.Equal(Raw(1), Fix64.Pow(2, -32));
        // A negative base is refused even where a whole exponent would give a real result.
        Assert.Throws<ArgumentOutOfRangeException>(() => Fix64.Pow(-1, 2));
        for (int i = 0; i <= 1000; i++) Assert.Equal(i, Fix64.Pow(i * i, Fix64.Half));
    }

    /// <summary>Value, exponent, power, all raw. The server calculates the same bits, so these may never change.</summary>
    public static TheoryData<long, long, long> Powers => new()
    {
        { 8589934592, 2147483648, 6074001000 },
        { 8589934592, -2147483648, 3037000500 },
        { 42949672960, 38654705664, 4294967296000000000 },
        { 12884901888, 81604378624, 4991874990165983232 },
        { 4294967297, 9223372032559808512, 7081203935 },
        { 1, 2147483648, 65536 },
        { 1, 4294967296, 1 },
        { long.MaxValue, 4294967296, long.MaxValue },
        { long.MaxValue, 2147483648, 199032864766430 },
        { 2147483648, 12884901888, 536870912 },
        { 1431655765, 1431655765, 2977963998 },
        { 6442450944, 32212254720, 89876117669 },
        { 530239482494, 8589934592, 65461245550659 },
        { 199028784496640, 8589934592, 9222993873574297600 },
        { 4337916968, 3006477107200, 4549057662154 },
        { 5302424889720832, -1431655766, 40036396 },
        { 4166118277, 1567663063040, 63774 },
        { 19725242515, 4855128937, 24064142581 },
        { 15250503917, 15965029254, 477086222646 },
        { 124512177, -5863228801, 539759371897 },
        { 814143525, 183777490, 3999954978 },
    };

    /// <summary>
    /// The columns are raw: the first row says that 2 to the power 0.5 is 6074001000, about
    /// 1.41421356 * 2^32.
    /// </summary>
    [Theory]
    [MemberData(nameof(Powers))]
    public void PowersNeverChange(long value, long exponent, long power) =>
        Assert.Equal(power, Fix64.Pow(Raw(value), Raw(exponent)).Raw);

    /// <summary>With 64 bits after the point.</summary>
    [Theory]
    [InlineData(1, "-590295810358705651712")]
    [InlineData(1431655765, "-29237397623426186740")]
    [InlineData(4294967297, "6196328017")]
    [InlineData(12884901888, "29237397617229858719")]
    [InlineData(42949672960, "61278757397652712441")]
    [InlineData(long.MaxValue, "571849066284996100093")]
    public void LogarithmsNeverChange(long value, string logarithm) =>
        Assert.Equal(logarithm, Fix64Powers.Log2(value).ToString());

    /// <summary>The exponent has 64 bits after the point.</summary>
    [Theory]
    [InlineData("0", 1L << 32)]
    [InlineData("9223372036854775808", 6074001000)]
    [InlineData("-9223372036854775808", 3037000500)]
    [InlineData("61278757397652712441", 42949672960)]
    [InlineData("-590295810358705651712", 1)]
    [InlineData("-627189298506124754944", 0)]
    [InlineData("571849066284996100093", long.MaxValue - 1)]
    public void PowersOfTwoNeverChange(string exponent, long power) =>
        Assert.Equal(power, Fix64Powers.Exp2(Int128.Parse(exponent)));
}
