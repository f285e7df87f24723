/*
 * Gives the items of a player typed ids, so that code can name one single item or a whole stack
 * without passing bare integers around. ItemUID wraps an int and carries its own JSON and string
 * conversions. AItemId is the shared base of the two ways to name an item, and builds object
 * equality and the operators on the typed Equals that each kind defines. The ids hold values only
 * and no reference to the item.
 */
using System.ComponentModel;
using System.Globalization;
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>The number of one item among those of a player.</summary>
[JsonConverter(typeof(ItemUIDJsonConverter)), TypeConverter(typeof(ItemUIDTypeConverter))]
public readonly record struct ItemUID : IStringConvertible
{
    private readonly int _value;

    public ItemUID(int value) => _value = value;
    public int GetIntValue() => _value;
    public string GetStringValue() => _value.ToString(CultureInfo.InvariantCulture);
    public override int GetHashCode() => _value;
    public override string ToString() => $"[ItemUID:{GetStringValue()}]";

    public sealed class ItemUIDJsonConverter() : NumberJsonConverter<ItemUID>("ItemUID", value => new(value), id => id._value);

    public sealed class ItemUIDTypeConverter : StringTypeConverter<ItemUID>
    {
        /// <summary>
        /// Parses the bare number that GetStringValue writes, such as 42. The bracketed form of
        /// ToString, [ItemUID:42], throws a FormatException, and null an ArgumentNullException.
        /// </summary>
        protected override ItemUID MakeObject(string? value) => new(int.Parse(value!, NumberStyles.Integer, CultureInfo.InvariantCulture));
    }
}

/// <summary>Names an item that the player owns: a single one or any one of a stack.</summary>
public abstract class AItemId : IEquatable<AItemId>
{
    public sealed override bool Equals(object? obj) => ReferenceEquals(this, obj) || obj is AItemId other && Equals(other);
    public abstract override int GetHashCode();
    public abstract override string ToString();
    public abstract bool Equals(AItemId? other);

    /// <summary>
    /// The pattern "is null" does not go through this operator, so the check can't call itself. Two
    /// nulls are equal; a null on the right is left to Equals, whose type test rejects it.
    /// </summary>
    public static bool operator ==(AItemId? a, AItemId? b) => a is null ? b is null : a.Equals(b);
    public static bool operator !=(AItemId? a, AItemId? b) => !(a == b);
}

/// <summary>Names a single item, such as one that a hero wears.</summary>
public sealed class ItemInstanceId(ItemUID uid) : AItemId
{
    public readonly ItemUID UID = uid;

    public override bool Equals(AItemId? other) => other is ItemInstanceId instance && instance.UID == UID;
    public override int GetHashCode() => UID.GetHashCode();
    public override string ToString() => $"UID: {UID}";
}

/// <summary>Names the stack of all unworn items of one kind and level.</summary>
public sealed class ItemInventoryId(ItemConfigId configId, Level level) : AItemId
{
    public readonly ItemConfigId ConfigId = configId;
    public readonly Level Level = level;

    /// <summary>
    /// The level counts as well: one kind at levels 2 and 3 makes two stacks.
    /// </summary>
    public override bool Equals(AItemId? other) => other is ItemInventoryId stack && stack.ConfigId == ConfigId && stack.Level == Level;
    public override int GetHashCode() => HashCode.Combine(ConfigId, Level);
    public override string ToString() => $"ConfigId: {ConfigId}, Level: {Level}";
}

public static class ItemExtensions
{
    public static ItemInstanceId ToItemInstanceId(this ItemUID uid) => new(uid);
    public static ItemInstanceId ToItemInstanceId(this int uid) => new(new ItemUID(uid));
}
