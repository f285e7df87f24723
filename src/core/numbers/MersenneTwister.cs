namespace KalnCore;

/// <summary>
/// The generator MT19937 with its published seeding. What it draws is the same everywhere, and callers that must
/// agree depend on every step of it.
/// </summary>
public class MersenneTwister
{
    private const int Size = 624, Period = 397;
    private readonly uint[] _state = new uint[Size];
    private int _index;

    // The state at the mark. The words are copied only when new ones are about to replace them.
    private uint[]? _markedState;
    private int? _markedIndex;
    private int _markedCount;
    private bool _hasMarkedState;

    public MersenneTwister(int seed) => Initialize(seed);

    public int Seed { get; private set; }

    /// <summary>The number of words drawn.</summary>
    public int Count { get; protected set; }

    public void Initialize(int seed)
    {
        Seed = seed;
        _state[0] = (uint)seed;
        for (uint i = 1; i < Size; i++) _state[i] = unchecked(1812433253 * (_state[i - 1] ^ _state[i - 1] >> 30) + i);
        _index = Size;
    }

    /// <summary>Marks this point for <see cref="ReturnToMark"/>, in place of an earlier mark.</summary>
    public void Mark()
    {
        (_markedIndex, _markedCount) = (_index, Count);
        _hasMarkedState = false;
    }

    /// <summary>Whether there is a mark to return to.</summary>
    protected bool IsMarked => _markedIndex != null;

    /// <summary>Goes back to the mark, so that the same numbers are drawn again. A mark can be used once.</summary>
    public void ReturnToMark()
    {
        if (_markedIndex is not { } index) return;
        if (_hasMarkedState) _markedState!.CopyTo(_state, 0);
        (_index, Count) = (index, _markedCount);
        _markedIndex = null;
    }

    /// <summary>A number from 0 to <paramref name="max"/>, both included.</summary>
    public virtual int Next(int max) => Next(0, max);

    /// <summary>A number between the bounds, both included. The bounds may be in any order.</summary>
    public virtual int Next(int min, int max) => (int)Between(min, max);

    /// <summary>A number from the smaller bound to below the larger one plus 1.</summary>
    public virtual Fix64 Next(Fix64 min, Fix64 max) => Between(min, max);

    protected uint NextWord()
    {
        if (_index >= Size) Refill();
        Count++;
        uint word = _state[_index++];
        word ^= word >> 11;
        word ^= word << 7 & 0x9d2c5680;
        word ^= word << 15 & 0xefc60000;
        return word ^ word >> 18;
    }

    /// <summary>A number from 0 to below 1, in steps of 2^-30.</summary>
    protected Fix64 NextFraction() => Fix64.FromRaw(NextWord() & ~3u);

    /// <summary>A number from 0 to below <paramref name="n"/>, each equally likely. May draw several words.</summary>
    protected int NextBelow(int n)
    {
        if ((n & (n - 1)) == 0) return (int)((NextWord() >> 1) * (long)n >> 31);
        int bits, value;
        do
        {
            bits = (int)(NextWord() >> 1);
            value = bits % n;
        }
        while (unchecked(bits - value + (n - 1)) < 0); // words in the last, incomplete block of multiples are drawn again
        return value;
    }

    private Fix64 Between(Fix64 min, Fix64 max)
    {
        Fix64 low = Fix64.Min(min, max), high = Fix64.Max(min, max);
        return (high - low + Fix64.One) * NextFraction() + low;
    }

    private void Refill()
    {
        if (_markedIndex != null && !_hasMarkedState)
        {
            _markedState ??= new uint[Size];
            _state.CopyTo(_markedState, 0);
            _hasMarkedState = true;
        }
        for (int i = 0; i < Size; i++)
        {
            uint mixed = _state[i] & 0x80000000 | _state[(i + 1) % Size] & 0x7fffffff;
            _state[i] = _state[(i + Period) % Size] ^ mixed >> 1 ^ ((mixed & 1) != 0 ? 0x9908b0df : 0);
        }
        _index = 0;
    }
}

/// <summary>The generator of rolls outside battles.</summary>
public class IntBasedMersenneTwister(int seed) : MersenneTwister(seed)
{
    /// <summary>A number from 0 to below <paramref name="n"/>.</summary>
    public override int Next(int n) => NextBelow(n);

    public override int Next(int minInclusive, int maxExclusive) => unchecked(minInclusive + Next(maxExclusive - minInclusive));
}
