/*
 * Wraps plain strings from the loot configuration in separate types, so that a chest id can't be
 * passed where a reward name is expected. Each type holds one nullable string, compares by it, and
 * is read from JSON or text through its nested converters. PossibleRewardStringOrChestId is for
 * names whose meaning is still open; its TryGet methods look into the chests of the loot
 * configuration and hand out one of the two specific types.
 */
using System.ComponentModel;
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>The id of a chest in the loot configuration.</summary>
[JsonConverter(typeof(ChestIdJsonConverter)), TypeConverter(typeof(ChestIdTypeConverter))]
public readonly record struct ChestId : IStringConvertible
{
    /// <summary>
    /// Null in a default value, which bypasses the constructor, so readers must allow for null.
    /// </summary>
    private readonly string? _value;

    public ChestId(string? value) => _value = value;
    public string? GetStringValue() => _value;
    public override string ToString() => this.ToIdentifierText();

    public sealed class ChestIdJsonConverter : StringJsonConverter<ChestId> { protected override ChestId MakeObject(string? value) => new(value); }
    /// <summary>
    /// Json.NET goes through the type converter, not the JSON converter, when the id is a key of a
    /// dictionary.
    /// </summary>
    public sealed class ChestIdTypeConverter : StringTypeConverter<ChestId> { protected override ChestId MakeObject(string? value) => new(value); }
}

/// <summary>A reward name or a reference to a drop table.</summary>
[JsonConverter(typeof(PossibleRewardStringJsonConverter)), TypeConverter(typeof(PossibleRewardStringTypeConverter))]
public readonly record struct PossibleRewardString : IStringConvertible
{
    private readonly string? _value;

    public PossibleRewardString(string? value) => _value = value;
    public string? GetStringValue() => _value;
    public override string ToString() => this.ToIdentifierText();

    public sealed class PossibleRewardStringJsonConverter : StringJsonConverter<PossibleRewardString> { protected override PossibleRewardString MakeObject(string? value) => new(value); }
    public sealed class PossibleRewardStringTypeConverter : StringTypeConverter<PossibleRewardString> { protected override PossibleRewardString MakeObject(string? value) => new(value); }
}

/// <summary>The name of either a possible reward or a chest; the loot configuration tells which of both.</summary>
[JsonConverter(typeof(PossibleRewardStringOrChestIdJsonConverter)), TypeConverter(typeof(PossibleRewardStringOrChestIdTypeConverter))]
public readonly record struct PossibleRewardStringOrChestId : IStringConvertible
{
    private readonly string? _value;

    public PossibleRewardStringOrChestId(string? value) => _value = value;
    public string? GetStringValue() => _value;
    public override string ToString() => this.ToIdentifierText();

    /// <summary>
    /// The null check must come first, because looking up a null key would throw. A configuration
    /// without chests has no chest ids.
    /// </summary>
    public bool IsChestId(LootConfigDto lootConfigDto) => _value != null && lootConfigDto.chests?.ContainsKey(_value) == true;
    /// <summary>
    /// Simply the opposite of IsChestId: a null or misspelt name also counts as a possible reward,
    /// and nothing here checks that such a reward exists.
    /// </summary>
    public bool IsPossibleRewardString(LootConfigDto lootConfigDto) => !IsChestId(lootConfigDto);

    public bool TryGetChestId(LootConfigDto lootConfigDto, out ChestId chestId)
    {
        bool isChest = IsChestId(lootConfigDto);
        // When this fails, the result is a default id that holds null, so it is only useful after
        // a return value of true.
        chestId = isChest ? new(_value) : default;
        return isChest;
    }

    /// <summary>
    /// Succeeds exactly when TryGetChestId fails for the same configuration. For a null name it
    /// returns true with a reward string that holds null.
    /// </summary>
    public bool TryGetPossibleRewardString(LootConfigDto lootConfigDto, out PossibleRewardString possibleRewardString)
    {
        bool isReward = IsPossibleRewardString(lootConfigDto);
        possibleRewardString = isReward ? new(_value) : default;
        return isReward;
    }

    public sealed class PossibleRewardStringOrChestIdJsonConverter : StringJsonConverter<PossibleRewardStringOrChestId> { protected override PossibleRewardStringOrChestId MakeObject(string? value) => new(value); }
    public sealed class PossibleRewardStringOrChestIdTypeConverter : StringTypeConverter<PossibleRewardStringOrChestId> { protected override PossibleRewardStringOrChestId MakeObject(string? value) => new(value); }
}
