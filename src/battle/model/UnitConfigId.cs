/*
 * Parses, prints, compares and orders unit ids such as knight:3, where the part after the colon is
 * a level, a rarity or the borrowed mark. Strings convert implicitly through CreateFromString, and
 * ToConfigId turns the parts back into text. Equality and ordering take the pure id, rarity, level
 * and borrowed mark into account.
 */
using System.Globalization;

namespace KalnBattle;

/// <summary>Names a unit of the configuration: its id, followed by its rarity or its level, or marked as borrowed.</summary>
public readonly struct UnitConfigId : IEquatable<UnitConfigId>, IComparable<UnitConfigId>
{
    public const string BORROWED_UNIT_POST_FIX = "borrowed";

    public UnitConfigId(string pureId, bool isBorrowed) => (PureId, IsBorrowed) = (pureId, isBorrowed);

    public UnitConfigId(string pureId, Rarity rarity, bool isBorrowed) : this(pureId, isBorrowed) => Rarity = rarity;

    public UnitConfigId(string pureId, int level, bool isBorrowed) : this(pureId, isBorrowed) => Level = level;

    public string PureId { get; init; }
    public Rarity? Rarity { get; init; }
    public int? Level { get; init; }
    public bool IsBorrowed { get; init; }

    /// <summary>Reads an id with at most one suffix. Further suffixes are dropped, and an unknown suffix stays part of the id.</summary>
    public static UnitConfigId CreateFromString(string unitId)
    {
        int end = unitId.IndexOf(':');
        if (end < 0) return new(unitId, false);

        string id = unitId[..end];
        int next = unitId.IndexOf(':', end + 1);
        // For knight:3:x the suffix is 3, and the rest is ignored.
        string suffix = next < 0 ? unitId[(end + 1)..] : unitId[(end + 1)..next];
        // Numbers must be tried before rarities, because Enum.TryParse accepts numbers as well. A
        // number without a matching rarity, say 99, would also pass the text comparison below and
        // be taken for a rarity.
        if (int.TryParse(suffix, NumberStyles.Integer, CultureInfo.InvariantCulture, out int level)) return new(id, level, false);
        // The comparison with the text accepts only the exact name and turns away other spellings
        // that TryParse allows, such as surrounding spaces.
        if (Enum.TryParse(suffix, out Rarity rarity) && rarity.ToString() == suffix) return new(id, rarity, false);
        // For an unknown suffix the whole text becomes the pure id, later colons included.
        return suffix == BORROWED_UNIT_POST_FIX ? new(id, true) : new(unitId, false);
    }

    public static implicit operator UnitConfigId(string unitId) => CreateFromString(unitId);

    public string ToConfigId()
    {
        // PureId is null in a default value, which prints as empty text.
        if (Rarity == null && Level == null && !IsBorrowed) return PureId ?? "";
        string rarity = Rarity != null ? $":{Rarity}" : "", level = Level != null ? $":{Level}" : "";
        return $"{PureId}{rarity}{level}{(IsBorrowed ? ":" + BORROWED_UNIT_POST_FIX : "")}";
    }

    public static bool operator ==(UnitConfigId a, UnitConfigId b) => a.Equals(b);
    public static bool operator !=(UnitConfigId a, UnitConfigId b) => !a.Equals(b);

    public bool Equals(UnitConfigId other) =>
        PureId == other.PureId && Rarity == other.Rarity && IsBorrowed == other.IsBorrowed && Level == other.Level;

    public override bool Equals(object? obj) => obj is UnitConfigId other && Equals(other);
    public override int GetHashCode() => HashCode.Combine(PureId, Rarity, Level, IsBorrowed);

    public int CompareTo(UnitConfigId other)
    {
        // Compares ids ordinally, independent of culture, then rarity, borrowed mark and level. A
        // missing rarity or level sorts before a present one.
        int order = string.CompareOrdinal(PureId, other.PureId);
        if (order == 0) order = Nullable.Compare(Rarity, other.Rarity);
        if (order == 0) order = IsBorrowed.CompareTo(other.IsBorrowed);
        return order != 0 ? order : Nullable.Compare(Level, other.Level);
    }

    public override string ToString() => ToConfigId();
}
