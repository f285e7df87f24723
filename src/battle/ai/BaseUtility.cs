using KalnCore;

namespace KalnBattle.AI;

/// <summary>Base of all utilities. Every answer is neutral unless a utility overrides it. One object serves the whole battle and stores nothing about the cases that it scores.</summary>
public abstract class BaseUtility : Judge, IUtility
{
    // Answers with a special meaning, which are recognised by exact equality
    public static readonly Fix64 OK = 0;
    public static readonly Fix64 BONUS = 100000;

    /// <summary>The case is chosen at once.</summary>
    public static readonly Fix64 TAKE = Fix64.MaxValue;

    /// <summary>The case is not ranked in this bucket, but stays available for the next ones.</summary>
    public static readonly Fix64 SKIP = Fix64.MinValue / ((Fix64)1000001 / 1000000);

    /// <summary>The case is never chosen.</summary>
    public static readonly Fix64 REJECT = Fix64.MinValue;

    /// <summary>The case is chosen only when no other case is valid.</summary>
    public static readonly Fix64 REJECT_IF_VALID_EXISTS = Fix64.MinValue / ((Fix64)1000002 / 1000000);

    /// <summary>The answer is not finished; more steps follow.</summary>
    public static readonly Fix64 YIELD_NULL = -12345;

    private UtilityConfig? _config;

    /// <summary>The configured weights of this utility.</summary>
    protected UtilityConfig Config => _config ??= [];

    /// <summary>Whether every answer is 0 because no weights are configured, so that sums can leave the utility out.</summary>
    public bool IsNeutral => NeedsWeights && !Config.Any(weight => weight.Value != 0);

    /// <summary>Whether the utility is neutral without configured weights.</summary>
    protected virtual bool NeedsWeights => true;

    public void Init(JudgeServices services, UtilityConfig config)
    {
        Init(services);
        _config = config;
    }

    public virtual Fix64 EvaluateAttack(UtilityAttackCase utilityAttackCase) => OK;
    public virtual Fix64 EvaluateRepair(UtilityAttackCase utilityAttackCase) => OK;
    public virtual Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase) => OK;
    public virtual Fix64 EvaluateUnit(IEntity unit) => OK;
    public virtual IEnumerator<Fix64> EvaluateUnitInSteps(IEntity unit) => UtilitySteps.Single(EvaluateUnit(unit));
    public virtual Fix64? CalculateAttackModifier(UtilityAttackCase utilityAttackCase) => null;

    /// <summary>The configured weight; 0 when there is none.</summary>
    protected Fix64 GetUtilityValue(string name) => Config.Get(name);

    /// <summary>The weights that are named after members of the enumeration.</summary>
    protected Dictionary<TEnum, Fix64> GetUtilityValues<TEnum>(string prefix = "") where TEnum : struct, Enum
    {
        Dictionary<TEnum, Fix64> weights = [];
        foreach (var (name, weight) in Config)
            if (name.StartsWith(prefix, StringComparison.Ordinal) && Enum.TryParse<TEnum>(name.AsSpan(prefix.Length), out var member)) weights[member] = weight;
        return weights;
    }

    /// <summary>The living and targetable units next to the tile that the case leads to.</summary>
    protected List<IEntity> GetAdjacentTargetableUnits(UtilityMovementCase movement) =>
        movement.GetAdjacentUnits(Query).FindAll(unit => unit.MatchesUnitSelectionType(UnitSelectionType.OnlyAliveAndTargetable, State));

    /// <summary>Whether the other unit counts as an enemy. As for abilities, a unit with an enemy's shield does.</summary>
    protected bool IsOpponent(IEntity? unit, IEntity other) => unit != null && (unit.IsEnemy(other, State) || other.HasEnemyShield());
}
