/*
 * Times arithmetic, rounding, roots, powers and text of Fix64 on random values. Run fills a table
 * once, and each operation goes round it, so that making the values costs nothing while the clock
 * runs.
 */
using KalnCore;

namespace Kaln.Bench;

public sealed class Fix64Benchmark : IBenchmark
{
    /// <summary>
    /// All low bits are set, so i &amp; Mask wraps round: 1024 gives 0 again. The table's size has
    /// to stay a power of two.
    /// </summary>
    private const int Mask = 1023;
    private readonly Fix64[] _values = new Fix64[Mask + 1];
    private Fix64 _result;

    public string Name => "fix64";

    public void Run(Meter meter)
    {
        // Health, damage and percentages: a few thousand at most, with a fraction.
        var random = new Random(1);
        // The lowest raw value is 1, so no divisor is zero. The fixed seed gives the same values
        // in each run.
        for (int i = 0; i <= Mask; i++) _values[i] = Fix64.FromRaw(random.NextInt64(1, 5000L << 32));

        meter.Measure("add", count => { for (int i = 0; i < count; i++) _result += _values[i & Mask]; });
        meter.Measure("multiply", count => { for (int i = 0; i < count; i++) _result = _values[i & Mask] * _values[(i + 1) & Mask]; });
        meter.Measure("divide", count => { for (int i = 0; i < count; i++) _result = _values[i & Mask] / _values[(i + 1) & Mask]; });
        meter.Measure("divide by 100", count => { for (int i = 0; i < count; i++) _result = _values[i & Mask] / 100; });
        meter.Measure("round", count => { for (int i = 0; i < count; i++) _result = Fix64.Round(_values[i & Mask]); });
        meter.Measure("square root", count => { for (int i = 0; i < count; i++) _result = Fix64.Sqrt(_values[i & Mask]); });
        meter.Measure("power", count => { for (int i = 0; i < count; i++) _result = Fix64.Pow(_values[i & Mask], Fix64.Half); });
        meter.Measure("text", count => { for (int i = 0; i < count; i++) _values[i & Mask].ToString(); });
    }
}
