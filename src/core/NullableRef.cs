/*
 * Wraps a reference so that its absence can be passed around and tested. The extension methods can
 * be called on a null wrapper as well as on one around null, because they read both through
 * ?.Value. Equality and hash codes go by the identity of the held object, even where T defines its
 * own Equals. NullableValExtensions gives nullable structs the same TryGet pattern.
 */
using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;

namespace KalnCore;

/// <summary>A reference that may be absent. A missing wrapper and one that holds null both mean absent.</summary>
public sealed class NullableRef<T>(T? val) : IEquatable<NullableRef<T>> where T : class
{
    public static readonly NullableRef<T> Null = new(null);

    public T? Value { get; } = val;

    /// <summary>
    /// Converting a null T gives a wrapper around null, not a null wrapper.
    /// </summary>
    public static implicit operator NullableRef<T>(T? val) => new(val);

    /// <summary>Whether both hold the same object, or neither holds one.</summary>
    public static bool operator ==(NullableRef<T>? obj1, NullableRef<T>? obj2) => ReferenceEquals(obj1?.Value, obj2?.Value);

    public static bool operator !=(NullableRef<T>? obj1, NullableRef<T>? obj2) => !(obj1 == obj2);

    public bool Equals(NullableRef<T>? other) => this == other;

    public override bool Equals(object? other) => this == (NullableRef<T>?)other;

    /// <summary>
    /// Hashes by identity to match ==; an absent value gives 0.
    /// </summary>
    public override int GetHashCode() => RuntimeHelpers.GetHashCode(Value);

    public override string ToString() => $"{typeof(T).Name}?({Value?.ToString() ?? "null"})";
}

public static class NullableRefExtensions
{
    public static bool HasValue<T>([NotNullWhen(true)] this NullableRef<T>? nullableRef) where T : class => nullableRef?.Value != null;

    public static bool TryGet<T>([NotNullWhen(true)] this NullableRef<T>? nullableRef, [NotNullWhen(true)] out T? outVal) where T : class
    {
        outVal = nullableRef?.Value;
        return outVal != null;
    }

    [return: NotNullIfNotNull(nameof(_default))]
    public static T? Or<T>(this NullableRef<T>? nullableRef, T? _default) where T : class => nullableRef?.Value ?? _default;

    /// <summary>
    /// An absent input skips action and gives a null wrapper, while an action that returns null
    /// gives a wrapper around null. Both count as absent.
    /// </summary>
    public static NullableRef<U>? Select<T, U>(this NullableRef<T>? nullableRef, Func<T, U?> action) where T : class where U : class =>
        nullableRef?.Value is { } value ? new(action(value)) : null;

    public static U? SelectVal<T, U>(this NullableRef<T>? nullable, Func<T, U> action) where T : class where U : struct =>
        nullable?.Value is { } value ? action(value) : null;

    public static NullableRef<T> Nullable<T>(this T? _ref) where T : class => new(_ref);
}

public static class NullableValExtensions
{
    public static bool TryGet<T>(this T? nullableRef, out T outVal) where T : struct
    {
        // A null int? gives 0 here, so only the returned false tells it from a real 0.
        outVal = nullableRef.GetValueOrDefault();
        return nullableRef.HasValue;
    }
}
