/*
 * Gives inbox ids and referral milestones value types of their own around a string, so that the
 * compiler keeps them apart. Being record structs, they compare by that string, which is how
 * InboxProgression finds an item by its id. The nested converters turn text into these types
 * through MakeObject.
 */
using System.ComponentModel;
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>The id of an item in the inbox.</summary>
[JsonConverter(typeof(InboxItemGUIDJsonConverter)), TypeConverter(typeof(InboxItemGUIDTypeConverter))]
public readonly record struct InboxItemGUID : IStringConvertible
{
    /// <summary>
    /// Part of the generated equality, so two ids match only when their texts are the same,
    /// including upper and lower case.
    /// </summary>
    private readonly string? _value;

    public InboxItemGUID(string? value) => _value = value;
    /// <summary>
    /// Null for a default id, so callers have to allow for it.
    /// </summary>
    public string? GetStringValue() => _value;
    public override string ToString() => this.ToIdentifierText();

    public sealed class InboxItemGUIDJsonConverter : StringJsonConverter<InboxItemGUID> { protected override InboxItemGUID MakeObject(string? value) => new(value); }
    public sealed class InboxItemGUIDTypeConverter : StringTypeConverter<InboxItemGUID> { protected override InboxItemGUID MakeObject(string? value) => new(value); }
}

/// <summary>How far a referred player has come.</summary>
[JsonConverter(typeof(PlayerReferralMilestoneTypeJsonConverter)), TypeConverter(typeof(PlayerReferralMilestoneTypeTypeConverter))]
public readonly record struct PlayerReferralMilestoneType : IStringConvertible
{
    public const string CODE_ENTERED = "CodeEntered";

    /// <summary>
    /// Any text is accepted, so a milestone without a constant here is still kept as it came.
    /// </summary>
    private readonly string? _value;

    public PlayerReferralMilestoneType(string? value) => _value = value;
    public string? GetStringValue() => _value;
    public override string ToString() => this.ToIdentifierText();

    public sealed class PlayerReferralMilestoneTypeJsonConverter : StringJsonConverter<PlayerReferralMilestoneType> { protected override PlayerReferralMilestoneType MakeObject(string? value) => new(value); }
    public sealed class PlayerReferralMilestoneTypeTypeConverter : StringTypeConverter<PlayerReferralMilestoneType> { protected override PlayerReferralMilestoneType MakeObject(string? value) => new(value); }
}
