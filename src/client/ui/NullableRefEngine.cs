using System.Diagnostics.CodeAnalysis;
using Engine;

namespace KalnClient;

/// <summary>A reference that may be null. It also counts as null when its engine object was destroyed.</summary>
public sealed class NullableRefEngine<T>(T? val) where T : class
{
    public static readonly NullableRefEngine<T> Null = new(null);

    public T? Value { get; } = val;

    public static implicit operator NullableRefEngine<T>(T? val) => new(val);

    /// <summary>Whether both hold the same object, destroyed or not, or neither holds one.</summary>
    public static bool operator ==(NullableRefEngine<T>? obj1, NullableRefEngine<T>? obj2) => ReferenceEquals(obj1?.Value, obj2?.Value);

    public static bool operator !=(NullableRefEngine<T>? obj1, NullableRefEngine<T>? obj2) => !(obj1 == obj2);

    public override bool Equals(object? other) => ReferenceEquals(this, other);
    public override int GetHashCode() => base.GetHashCode();

    public override string ToString() => $"{typeof(T).Name}?({Value?.ToString() ?? "null"})";
}

public static class NullableRefEngineExtensions
{
    /// <summary>Whether there is a value. Only a <typeparamref name="T"/> that is an engine object is tested for destruction, not one behind an interface.</summary>
    public static bool HasValue<T>([NotNullWhen(true)] this NullableRefEngine<T>? nullable) where T : class =>
        nullable?.Value is { } value && !(typeof(T).IsSubclassOf(typeof(EngineObject)) && (EngineObject)(object)value == null);

    public static bool TryGet<T>([NotNullWhen(true)] this NullableRefEngine<T>? nullable, [NotNullWhen(true)] out T? outVal) where T : class
    {
        outVal = nullable.HasValue() ? nullable.Value : null;
        return outVal is not null;
    }

    /// <returns>Whether there was a value to call the action with.</returns>
    public static bool Try<T>(this NullableRefEngine<T>? nullable, Action<T> action) where T : class
    {
        if (!nullable.TryGet(out var value)) return false;
        action(value);
        return true;
    }

    public static U? SelectVal<T, U>(this NullableRefEngine<T>? nullable, Func<T, U> action) where T : class where U : struct =>
        nullable.TryGet(out var value) ? action(value) : null;

    public static NullableRefEngine<U>? SelectRef<T, U>(this NullableRefEngine<T>? nullable, Func<T, NullableRefEngine<U>?> action)
        where T : class where U : class => nullable.TryGet(out var value) ? action(value) : null;

    public static NullableRefEngine<T> NullableEngine<T>(this T? _ref) where T : class => new(_ref);
}
