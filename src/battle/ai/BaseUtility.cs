#nullable disable annotations // set by Init
using KalnCore;

namespace KalnBattle.AI;

/// <summary>
/// The base of utilities: neutral in every respect but those that a utility overrides. One object serves the whole battle and keeps
/// nothing of what it is asked.
/// </summary>
public abstract class BaseUtility : IUtility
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

    UtilityConfig _config;

    protected IMatchState State { get; private set; }
    protected IBattleQuery Query { get; private set; }
    protected DSLFactory DSL { get; private set; }
    protected IPathfinders Pathfinders { get; private set; }
    protected IPseudoRNG Random { get; private set; }
    protected PlaybookDatabase PlaybookDatabase { get; private set; }

    /// <summary>The weights of this utility; never null.</summary>
    protected UtilityConfig Config => _config ??= [];

    public void Init(
        IMatchState state, IBattleQuery query, UtilityConfig config, DSLFactory dsl, IPathfinders pathfinders, IPseudoRNG random,
        PlaybookDatabase playbookDatabase)
    {
        State = state;
        Query = query;
        _config = config;
        DSL = dsl;
        Pathfinders = pathfinders;
        Random = random;
        PlaybookDatabase = playbookDatabase;
    }

    public virtual Fix64 EvaluateAttack(UtilityAttackCase utilityAttackCase) => OK;
    public virtual Fix64 EvaluateRepair(UtilityAttackCase utilityAttackCase) => OK;
    public virtual Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase) => OK;
    public virtual Fix64 EvaluateUnit(IEntity unit) => OK;
    public virtual Fix64? CalculateAttackModifier(UtilityAttackCase utilityAttackCase) => null;

    /// <summary>0 for a weight that is not configured.</summary>
    protected Fix64 GetUtilityValue(string name) => Config.Get(name);
}
