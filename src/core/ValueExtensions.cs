using System.Diagnostics.CodeAnalysis;
using System.Globalization;

namespace KalnCore
{
    public static class EnumExt
    {
        public static bool TryParse<TEnum>(string? value, out TEnum result) where TEnum : struct, System.Enum =>
            System.Enum.TryParse(value, out result);

        /// <summary>The next value of the enumeration, where negative values come last. The first value follows on the last one, and on a value that is no member.</summary>
        public static TEnum NextValueOrFirst<TEnum>(this TEnum value) where TEnum : struct, System.Enum
        {
            TEnum[] values = Values<TEnum>.All;
            return values[(Array.IndexOf(values, value) + 1) % values.Length];
        }

        /// <summary>Whether <paramref name="variable"/> has every bit of <paramref name="value"/>, which must be one member of its enumeration.</summary>
        public static bool HasValue(this System.Enum variable, System.Enum value)
        {
            ArgumentNullException.ThrowIfNull(variable);
            ArgumentNullException.ThrowIfNull(value);
            if (!System.Enum.IsDefined(variable.GetType(), value))
            {
                throw new ArgumentException(
                    $"Enumeration type mismatch. The flag is of type '{value.GetType()}', was expecting '{variable.GetType()}'.");
            }
            return variable.HasFlag(value);
        }

        private static class Values<TEnum> where TEnum : struct, System.Enum
        {
            internal static readonly TEnum[] All = System.Enum.GetValues<TEnum>();
        }
    }

    public static class EnumUtil
    {
        public static bool TryParse<EnumT>(string? value, bool ignoreCase, out EnumT result) where EnumT : struct, System.Enum =>
            System.Enum.TryParse(value, ignoreCase, out result);

        public static EnumT Parse<EnumT>(string? value, bool ignoreCase, EnumT defaultValue) where EnumT : struct, System.Enum =>
            TryParse(value, ignoreCase, out EnumT result) ? result : defaultValue;
    }

    public static partial class StringExtension
    {
        public static bool IsNullOrEmpty([NotNullWhen(false)] this string? value) => string.IsNullOrEmpty(value);

        [return: NotNullIfNotNull(nameof(value))]
        public static string? Truncate(this string? value, int maxLength) => string.IsNullOrEmpty(value) || value.Length <= maxLength ? value : value[..maxLength];

        /// <summary>The index of the <paramref name="n"/>th occurrence of <paramref name="value"/> from <paramref name="startIndex"/> on; -1 when there are fewer.</summary>
        public static int NthIndexOf(this string input, int startIndex, char value, int n)
        {
            if (n <= 0) throw new ArgumentOutOfRangeException(nameof(n), n, "n is less than zero.");
            int index = startIndex - 1;
            for (; n > 0; n--)
            {
                index = input.IndexOf(value, index + 1);
                if (index < 0) return -1;
            }
            return index;
        }

        /// <summary>Removes a field with a text value from a JSON text without parsing it. The last field of a text is not removed.</summary>
        public static string StripJsonStringField(this string json, string fieldToStrip)
        {
            int start = json.IndexOf($"\"{fieldToStrip}\":\"", StringComparison.Ordinal);
            if (start < 0) return json;
            // Four quotes belong to the name and the value; the fifth opens the next field.
            int end = json.NthIndexOf(start, '"', 5);
            return end < 0 ? json : json.Remove(start, end - start);
        }
    }

    public static class StringExtensions
    {
        public static bool IsNullOrWhitespace([NotNullWhen(false)] this string? str) => string.IsNullOrWhiteSpace(str);

        public static string ToLowerInvariantcaseFirstLetter(this string input) =>
            input.Length > 0 && char.IsUpper(input[0]) ? char.ToLowerInvariant(input[0]) + input[1..] : input;
    }

    public static class BoolExtension
    {
        public static bool Or(this bool previousMethodResult, Func<bool> nextMethod) => previousMethodResult || nextMethod();

        public static void Otherwise(this bool previousMethodResult, Action nextMethod)
        {
            if (!previousMethodResult) nextMethod();
        }
    }

    public static class IdGenerator
    {
        public static string GenerateId() => Seeds.NextId().ToString();
    }

    public static class DelegateHelper
    {
        public static bool IsValidCallback([NotNullWhen(true)] Delegate? callback) =>
            callback != null && (callback.Target != null || callback.Method.IsStatic);
    }

    public static class MemorySizeFormatter
    {
        private static readonly string[] _units = ["B", "kB", "MB", "GB", "TB"];

        /// <param name="format">How the number is shown, such as "{0:0.##}"; the unit follows it.</param>
        /// <param name="language">The player's language, which may write numbers in its own way; without it they are written as in files and logs.</param>
        public static string GetReadableSize(ulong size, string format, IFormatProvider? language = null) => GetReadableSize(size, _units, format, language);

        /// <inheritdoc cref="GetReadableSize(ulong, string, IFormatProvider?)"/>
        public static string GetReadableSize(ulong size, string[] sizes, string format, IFormatProvider? language = null)
        {
            double amount = size;
            int unit = 0;
            while (amount >= 1024 && unit < sizes.Length - 1)
            {
                amount /= 1024;
                unit++;
            }
            return string.Format(language ?? CultureInfo.InvariantCulture, format + " {1}", amount, sizes[unit]);
        }
    }
}

// In a namespace of its own, because it would hide System.Enum.
namespace KalnCore.Utils
{
    public static class Enum
    {
        public static TEnum[] GetValues<TEnum>() where TEnum : struct, System.Enum => System.Enum.GetValues<TEnum>();

        public static TEnum Parse<TEnum>(string value) where TEnum : struct, System.Enum => System.Enum.Parse<TEnum>(value);

        public static bool TryParse<TEnum>(string? value, out TEnum result) where TEnum : struct, System.Enum =>
            System.Enum.TryParse(value, out result);
    }
}
