using KalnCore;

namespace KalnBattle.AI;

/// <summary>
/// The base of utilities: neutral in every respect but those that a utility overrides. One object serves the whole battle and keeps
/// nothing of what it is asked.
/// </summary>
public abstract class BaseUtility : Judge, IUtility
{
    // Answers that mean more than their number. They are told apart by exact equality.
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

    /// <summary>No answer yet.</summary>
    public static readonly Fix64 YIELD_NULL = -12345;

    private UtilityConfig? _config;

    /// <summary>The weights of this utility; never null.</summary>
    protected UtilityConfig Config => _config ??= [];

    /// <summary>Every answer is 0 for want of weights, so sums can leave the utility out.</summary>
    public bool IsNeutral => NeedsWeights && !Config.Any(weight => weight.Value != 0);

    /// <summary>False for a utility that says something even without weights.</summary>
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

    /// <summary>0 for a weight that is not configured.</summary>
    protected Fix64 GetUtilityValue(string name) => Config.Get(name);

    /// <summary>The weights that are named after a member of the enumeration.</summary>
    protected Dictionary<TEnum, Fix64> GetUtilityValues<TEnum>(string prefix = "") where TEnum : struct, Enum
    {
        Dictionary<TEnum, Fix64> weights = [];
        foreach (var (name, weight) in Config)
            if (name.StartsWith(prefix, StringComparison.Ordinal) && Enum.TryParse<TEnum>(name.AsSpan(prefix.Length), out var member)) weights[member] = weight;
        return weights;
    }

    /// <summary>The units next to where the case leads that are alive and can be targeted.</summary>
    protected List<IEntity> GetAdjacentTargetableUnits(UtilityMovementCase movement) =>
        movement.GetAdjacentUnits(Query).FindAll(unit => unit.MatchesUnitSelectionType(UnitSelectionType.OnlyAliveAndTargetable, State));

    /// <summary>As abilities see it: a unit with an enemy's shield is an enemy too.</summary>
    protected bool IsOpponent(IEntity? unit, IEntity other) => unit != null && (unit.IsEnemy(other, State) || other.HasEnemyShield());
}
