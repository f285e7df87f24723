/*
 * Carries a few named values along with a log message without creating a dictionary. The New
 * overloads, one for each count from one to five, fill the unused pairs with null keys and NoType
 * values and record the count. StackDictTools.ToString reads the pairs in order up to that count
 * and joins them into one text.
 */
using System.Text;

namespace KalnCore;

/// <summary>The type of unused pairs in a payload.</summary>
public readonly struct NoType;

/// <summary>Up to five named values logged with a message. They become text only when the message passes its level test.</summary>
public readonly struct StackDict<T1, T2, T3, T4, T5>(
    string? k1, T1 v1, string? k2, T2 v2, string? k3, T3 v3, string? k4, T4 v4, string? k5, T5 v5, int length)
{
    /// <summary>
    /// On the right stands the constructor parameter, which takes precedence over the field of the
    /// same name in an initializer. The values keep their own types, so creating a payload boxes
    /// nothing.
    /// </summary>
    public readonly string? k1 = k1;
    public readonly T1 v1 = v1;
    public readonly string? k2 = k2;
    public readonly T2 v2 = v2;
    public readonly string? k3 = k3;
    public readonly T3 v3 = v3;
    public readonly string? k4 = k4;
    public readonly T4 v4 = v4;
    public readonly string? k5 = k5;
    public readonly T5 v5 = v5;

    /// <summary>The number of pairs that are set. They come first.</summary>
    public readonly int length = length;
}

public static class StackDict
{
    /// <summary>
    /// The default value has length 0, which ToString turns into null instead of "[]".
    /// </summary>
    public static StackDict<NoType, NoType, NoType, NoType, NoType> Empty() => default;

    /// <summary>
    /// The compiler infers the types: New("id", 7) has int as T1 and NoType for the rest. The last
    /// argument must equal the number of pairs given, because ToString goes by it and not by null
    /// keys.
    /// </summary>
    public static StackDict<T1, NoType, NoType, NoType, NoType> New<T1>(string k1, T1 v1) =>
        new(k1, v1, null, default, null, default, null, default, null, default, 1);

    public static StackDict<T1, T2, NoType, NoType, NoType> New<T1, T2>(string k1, T1 v1, string k2, T2 v2) =>
        new(k1, v1, k2, v2, null, default, null, default, null, default, 2);

    public static StackDict<T1, T2, T3, NoType, NoType> New<T1, T2, T3>(string k1, T1 v1, string k2, T2 v2, string k3, T3 v3) =>
        new(k1, v1, k2, v2, k3, v3, null, default, null, default, 3);

    public static StackDict<T1, T2, T3, T4, NoType> New<T1, T2, T3, T4>(
        string k1, T1 v1, string k2, T2 v2, string k3, T3 v3, string k4, T4 v4) =>
        new(k1, v1, k2, v2, k3, v3, k4, v4, null, default, 4);

    public static StackDict<T1, T2, T3, T4, T5> New<T1, T2, T3, T4, T5>(
        string k1, T1 v1, string k2, T2 v2, string k3, T3 v3, string k4, T4 v4, string k5, T5 v5) =>
        new(k1, v1, k2, v2, k3, v3, k4, v4, k5, v5, 5);
}

public static class StackDictTools
{
    /// <summary>"[a=1, b=2]", or null for an empty payload.</summary>
    public static string? ToString<T1, T2, T3, T4, T5>(StackDict<T1, T2, T3, T4, T5> payload, StringBuilder? builder = null)
    {
        if (payload.length == 0) return null;
        // A builder that is passed in loses its content, so it can be reused from call to call but
        // not to add to a text already begun.
        builder = builder == null ? new StringBuilder() : builder.Clear();
        builder.Append('[');
        // Needs no test, as at least one pair exists once length 0 has been ruled out.
        EncodeKV(builder, payload.k1, payload.v1);
        // Each further pair brings its own separator in front, so none is left over at the end.
        // With length 3 this and the next test hold, and the last two pairs are skipped.
        if (payload.length > 1) EncodeKV(builder.Append(", "), payload.k2, payload.v2);
        if (payload.length > 2) EncodeKV(builder.Append(", "), payload.k3, payload.v3);
        if (payload.length > 3) EncodeKV(builder.Append(", "), payload.k4, payload.v4);
        if (payload.length > 4) EncodeKV(builder.Append(", "), payload.k5, payload.v5);
        return builder.Append(']').ToString();
    }

    /// <summary>
    /// A null value leaves nothing after the sign, as in "name=". Numbers and dates follow the
    /// current culture, so 1.5 can appear as "1,5".
    /// </summary>
    public static void EncodeKV<T>(StringBuilder builder, string? key, T value) => builder.Append(key).Append('=').Append(value?.ToString());
}
