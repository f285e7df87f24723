using System.Numerics;

namespace KalnCore;

/// <summary>
/// Binary logarithm and power in integers alone. Client and server compare results bit by bit, so neither the steps
/// nor their number may change. Logarithms have 64 bits after the point.
/// </summary>
internal static class Fix64Powers
{
    private const ulong NaturalLogOf2 = 0xB17217F7D1CF79AB; // times 2^64
    private const ulong One = 1UL << 63; // the mantissa 1; mantissas are from 1 to below 2
    private const int ExponentialTerms = 21;

    /// <param name="raw">The raw value of the number, which must be above 0.</param>
    public static Int128 Log2(long raw)
    {
        int zeros = BitOperations.LeadingZeroCount((ulong)raw);
        ulong mantissa = (ulong)raw << zeros;
        ulong fraction = 0;
        if (mantissa != One)
        {
            // Squaring doubles the logarithm, which moves its next bit before the point.
            for (int bit = 63; bit >= 0; bit--)
            {
                ulong square = Math.BigMul(mantissa, mantissa, out ulong low);
                if (square >= One)
                {
                    fraction |= 1UL << bit;
                    mantissa = square;
                }
                else
                {
                    mantissa = square << 1 | low >> 63;
                }
            }
        }
        return ((Int128)(31 - zeros) << 64) + fraction;
    }

    /// <returns>Two to the power of <paramref name="power"/> as the raw value of a number, rounded to nearest.</returns>
    public static long Exp2(Int128 power)
    {
        Int128 whole = power >> 64;
        if (whole >= 31) return long.MaxValue;
        if (whole < -33) return 0;
        ulong exponent = Math.BigMul((ulong)power, NaturalLogOf2, out _);
        ulong mantissa = One;
        for (int term = ExponentialTerms; term > 0; term--) mantissa = One + Math.BigMul(exponent, mantissa, out _) / (ulong)term;
        int shift = 31 - (int)whole;
        if (shift == 64) return 1;
        ulong result = (mantissa >> shift) + (mantissa >> (shift - 1) & 1);
        return result > long.MaxValue ? long.MaxValue : (long)result;
    }
}
