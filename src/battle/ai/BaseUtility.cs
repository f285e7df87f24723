using KalnCore;

namespace KalnBattle.AI;

/// <summary>Answers of utilities that mean more than their number. They are told apart by exact equality.</summary>
public abstract partial class BaseUtility
{
    public static readonly Fix64 OK = 0;
    public static readonly Fix64 BONUS = 100000;

    /// <summary>This case and no other.</summary>
    public static readonly Fix64 TAKE = Fix64.MaxValue;

    /// <summary>Not by this bucket.</summary>
    public static readonly Fix64 SKIP = Fix64.MinValue / ((Fix64)1000001 / 1000000);

    /// <summary>Never.</summary>
    public static readonly Fix64 REJECT = Fix64.MinValue;

    /// <summary>Only for want of another.</summary>
    public static readonly Fix64 REJECT_IF_VALID_EXISTS = Fix64.MinValue / ((Fix64)1000002 / 1000000);

    /// <summary>What a routine gives while it has no result.</summary>
    public static readonly Fix64 YIELD_NULL = -12345;
}
