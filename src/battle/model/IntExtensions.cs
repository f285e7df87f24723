using System.Globalization;
using KalnCore;
using Number = KalnCore.Fix64;

namespace KalnBattle;

public static class IntExtensions
{
    /// <summary>The index wrapped into an array of that length.</summary>
    public static int WrapArrayIndex(this int index, int arrayLength) =>
        arrayLength == 0 ? index : (index % arrayLength + arrayLength) % arrayLength;

    public static bool IsEven(this int value) => (value & 1) == 0;
    public static bool IsOdd(this int value) => !value.IsEven();

    /// <summary>The value's share of the denominator in whole percent, rounded toward zero; 0 when the denominator is 0.</summary>
    public static int GetIntPct(this int value, int denominator) => denominator == 0 ? 0 : unchecked(value * 100) / denominator;

    public static int Clamp(this int value, int min, int max) => Math.Min(max, Math.Max(min, value));
    public static Number Clamp(this Number value, Number min, Number max) => Number.Clamp(value, min, max);

    public static Number Fix64(this int value) => value;

    /// <summary>A percentage as a fraction.</summary>
    public static Number Pct(this int value) => (Number)value / 100;

    /// <summary>A percentage as a fraction from 0 to 1.</summary>
    public static Number PctClamped(this int value) => Clamp(value, 0, 100).Pct();

    /// <summary>The number in the text; 0, with an error in the log, when the text is no number.</summary>
    public static int TryParse(this string? stringValue, IKalnLogger logger, string errorLogFormat, params object?[] errorLogArgs)
    {
        if (int.TryParse(stringValue, NumberStyles.Integer, CultureInfo.InvariantCulture, out int value)) return value;
        logger.LogError(errorLogFormat, errorLogArgs);
        return 0;
    }
}

public static class EntityIdExtensions
{
    public static int Int(this EntityId id) => (int)id;
}

public static class PlayerIndexExtensions
{
    public static int Int(this PlayerId id) => (int)id;
    public static PlayerId PlayerId(this int index) => (PlayerId)index;
    public static string ToString(PlayerId id) => $"PlayerId({(int)id})";
}

public static class TeamIdExtensions
{
    public static int Int(this TeamId id) => (int)id;

    /// <summary>The index by which presentations order the sides: the first team 0, its enemy 1, the environment 2.</summary>
    public static int ToOldPlayerIndex(this TeamId id) => id switch
    {
        TeamId.Environment => 2,
        TeamId.Team2_DefaultEnemy => 1,
        TeamId.Team3 => 3,
        _ => 0,
    };
}

public static class GameModeExtensions
{
    public static bool SupportsMachinesOfWar(this GameMode gameMode) => gameMode is GameMode.PvP or GameMode.GuildBoss or GameMode.Sandbox
        or GameMode.Replay or GameMode.SyncPVP or GameMode.Friendly or GameMode.GuildWars or GameMode.MachinesOfWarEvent;
}

public static class AttackRangeTypeExtensions
{
    public static int GetPriority(this AttackRangeType type) => type switch
    {
        AttackRangeType.Melee or AttackRangeType.Ranged => 2,
        AttackRangeType.Normal => 1,
        _ => 0,
    };

    /// <summary>Whether the first type replaces the second: melee and ranged replace normal, and neither replaces the other.</summary>
    public static bool Overrides(this AttackRangeType type1, AttackRangeType type2) => type1.GetPriority() > type2.GetPriority();
}
