using System.Globalization;
using System.Runtime.CompilerServices;

namespace KalnCore;

/// <summary>
/// The number of the battle simulation: signed, with 32 bits before and 32 after the point. Every result is the
/// same on every machine, which floating point does not promise. Results out of range become the nearest limit.
/// </summary>
public readonly struct Fix64 : IEquatable<Fix64>, IComparable<Fix64>, IComparable
{
    public static readonly Fix64 Zero = default;
    public static readonly Fix64 Half = new(1L << (FractionBits - 1));
    public static readonly Fix64 One = new(1L << FractionBits);
    public static readonly Fix64 MaxValue = new(long.MaxValue);
    public static readonly Fix64 MinValue = new(long.MinValue);

    private const int FractionBits = 32;
    private const long FractionMask = (1L << FractionBits) - 1;

    /// <summary>The value in units of 1/4294967296.</summary>
    public long Raw { get; }

    private Fix64(long raw) => Raw = raw;

    public static Fix64 FromRaw(long raw) => new(raw);

    public static implicit operator Fix64(int value) => new((long)value << FractionBits);

    /// <summary>Rounds down: -0.5 becomes -1.</summary>
    public static explicit operator int(Fix64 value) => (int)(value.Raw >> FractionBits);

    /// <summary>For display only; battle rules must not calculate with the result.</summary>
    public static explicit operator double(Fix64 value) => value.Raw / 4294967296.0;

    /// <inheritdoc cref="op_Explicit(Fix64)"/>
    public static explicit operator float(Fix64 value) => (float)(double)value;

    public static Fix64 operator +(Fix64 a, Fix64 b)
    {
        long sum = unchecked(a.Raw + b.Raw);
        return ((a.Raw ^ sum) & (b.Raw ^ sum)) < 0 ? Limit(a.Raw < 0) : new(sum);
    }

    public static Fix64 operator -(Fix64 a, Fix64 b)
    {
        long difference = unchecked(a.Raw - b.Raw);
        return ((a.Raw ^ b.Raw) & (a.Raw ^ difference)) < 0 ? Limit(a.Raw < 0) : new(difference);
    }

    public static Fix64 operator -(Fix64 value) => value.Raw == long.MinValue ? MaxValue : new(-value.Raw);

    /// <summary>Rounds down, negative products too.</summary>
    public static Fix64 operator *(Fix64 a, Fix64 b)
    {
        long high = Math.BigMul(a.Raw, b.Raw, out long low);
        return high == (int)high ? new(high << FractionBits | (long)((ulong)low >> FractionBits)) : Limit(high < 0);
    }

    /// <summary>Rounds to the nearest value, halves away from zero. Anything divided by 0 is <see cref="MaxValue"/>.</summary>
    public static Fix64 operator /(Fix64 a, Fix64 b)
    {
        if (b.Raw == 0) return MaxValue;
        bool negative = (a.Raw ^ b.Raw) < 0;
        ulong dividend = Magnitude(a.Raw), divisor = Magnitude(b.Raw);
        ulong quotient;
        if ((divisor & FractionMask) == 0 && dividend <= long.MaxValue)
        {
            // Most divisors are whole numbers, for which a division of 64 bits is enough.
            quotient = ((dividend << 1) / (divisor >> FractionBits) + 1) >> 1;
        }
        else
        {
            UInt128 wide = (((UInt128)dividend << (FractionBits + 1)) / divisor + 1) >> 1;
            if (wide > long.MaxValue) return Limit(negative);
            quotient = (ulong)wide;
        }
        if (quotient > long.MaxValue) return Limit(negative);
        return new(negative ? -(long)quotient : (long)quotient);
    }

    public static bool operator ==(Fix64 a, Fix64 b) => a.Raw == b.Raw;
    public static bool operator !=(Fix64 a, Fix64 b) => a.Raw != b.Raw;
    public static bool operator <(Fix64 a, Fix64 b) => a.Raw < b.Raw;
    public static bool operator >(Fix64 a, Fix64 b) => a.Raw > b.Raw;
    public static bool operator <=(Fix64 a, Fix64 b) => a.Raw <= b.Raw;
    public static bool operator >=(Fix64 a, Fix64 b) => a.Raw >= b.Raw;

    public static Fix64 Abs(Fix64 value) => value.Raw < 0 ? -value : value;
    public static int Sign(Fix64 value) => Math.Sign(value.Raw);
    public static Fix64 Min(Fix64 a, Fix64 b) => a.Raw <= b.Raw ? a : b;
    public static Fix64 Max(Fix64 a, Fix64 b) => a.Raw >= b.Raw ? a : b;

    /// <summary>With <paramref name="min"/> above <paramref name="max"/> the result is <paramref name="min"/>.</summary>
    public static Fix64 Clamp(Fix64 value, Fix64 min, Fix64 max) => Max(min, Min(value, max));

    public static Fix64 Floor(Fix64 value) => new(value.Raw & ~FractionMask);

    public static Fix64 Ceiling(Fix64 value) => (value.Raw & FractionMask) == 0 ? value : Floor(value) + One;

    /// <summary>Rounds to a whole number, halves to the even one.</summary>
    public static Fix64 Round(Fix64 value)
    {
        long fraction = value.Raw & FractionMask;
        Fix64 floor = Floor(value);
        bool up = fraction > Half.Raw || fraction == Half.Raw && (floor.Raw >> FractionBits & 1) != 0;
        return up ? floor + One : floor;
    }

    /// <summary>Rounds to a whole number, halves away from zero.</summary>
    public static Fix64 RoundAwayFromZero(Fix64 value)
    {
        long fraction = value.Raw & FractionMask;
        bool up = fraction > Half.Raw || fraction == Half.Raw && value.Raw > 0;
        return up ? Floor(value) + One : Floor(value);
    }

    /// <summary>Rounds to two decimals, halves to the even one.</summary>
    public static Fix64 RoundToHundredths(Fix64 value) => Round(value * 100) / 100;

    /// <summary>The nearest value to the square root.</summary>
    public static Fix64 Sqrt(Fix64 value)
    {
        if (value.Raw < 0) throw new ArgumentOutOfRangeException(nameof(value), "No square root of a negative number");
        // The floating-point root is within one of the nearest whole root of raw * 2^32, and integers settle which it
        // is: the result is exact on every machine. The remainder is small, so its low 64 bits are all of it.
        ulong root = (ulong)(Math.Sqrt(value.Raw * 4294967296.0) + 0.5);
        long remainder = unchecked((long)(((ulong)value.Raw << FractionBits) - root * root));
        if (remainder > (long)root) root++;
        else if (remainder <= -(long)root && root > 0) root--;
        return new((long)root);
    }

    /// <summary>
    /// <paramref name="value"/> to the power of <paramref name="exponent"/>, for values from 0 up.
    /// </summary>
    public static Fix64 Pow(Fix64 value, Fix64 exponent)
    {
        if (value == One || exponent.Raw == 0) return One;
        if (exponent == One && value.Raw >= 0) return value;
        if (value.Raw < 0) throw new ArgumentOutOfRangeException(nameof(value), "No power of a negative number");
        if (value.Raw == 0) return exponent.Raw > 0 ? Zero : MaxValue;
        if (exponent.Raw > 0 && ((value.Raw | exponent.Raw) & FractionMask) == 0) return WholePower((int)value, (int)exponent);
        Int128 log = Fix64Powers.Log2(value.Raw);
        Int128 power = log * (exponent.Raw >> FractionBits) + (log * (exponent.Raw & FractionMask) >> FractionBits);
        return new(Fix64Powers.Exp2(power));
    }

    public bool Equals(Fix64 other) => Raw == other.Raw;
    public override bool Equals(object? other) => other is Fix64 number && Raw == number.Raw;
    public override int GetHashCode() => Raw.GetHashCode();
    public int CompareTo(Fix64 other) => Raw.CompareTo(other.Raw);

    int IComparable.CompareTo(object? other) => other switch
    {
        null => 1,
        Fix64 number => CompareTo(number),
        _ => throw new ArgumentException("Not a Fix64", nameof(other)),
    };

    /// <summary>Up to ten decimals, the fewest that tell all values apart, without trailing zeros: "0.5", "2".</summary>
    public override string ToString()
    {
        ulong magnitude = Magnitude(Raw);
        ulong fraction = (ulong)(((UInt128)(magnitude & FractionMask) * 10_000_000_000 + (ulong)Half.Raw) >> FractionBits);
        Span<char> text = stackalloc char[24];
        int length = 0;
        if (Raw < 0) text[length++] = '-';
        (magnitude >> FractionBits).TryFormat(text[length..], out int written, default, CultureInfo.InvariantCulture);
        length += written;
        if (fraction != 0)
        {
            text[length++] = '.';
            fraction.TryFormat(text[length..], out written, "D10", CultureInfo.InvariantCulture);
            length += written;
            while (text[length - 1] == '0') length--;
        }
        return new string(text[..length]);
    }

    /// <summary>Multiplies instead of using the logarithm, which would miss large whole results by a little.</summary>
    private static Fix64 WholePower(int value, int exponent)
    {
        long power = value;
        for (int i = 1; i < exponent; i++)
        {
            power *= value;
            if (power > int.MaxValue) return MaxValue;
        }
        return (int)power;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private static ulong Magnitude(long raw) => raw < 0 ? unchecked((ulong)-raw) : (ulong)raw;

    private static Fix64 Limit(bool negative) => negative ? MinValue : MaxValue;
}
