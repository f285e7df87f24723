using KalnCore;

namespace KalnBattle.AI;

/// <summary>What playbooks and utilities judge by. Each kind of player has one, with a generator of its own.</summary>
public sealed record JudgeServices(
    IMatchState State, IBattleQuery Query, DSLFactory DSL, IPathfinders Pathfinders, IPseudoRNG Random, IAbilitiesDatabase AbilitiesDatabase,
    IDamageCalculations DamageCalculations)
{
    public IUtilitiesDatabase UtilitiesDatabase { get; init; } = null!;
    public PlaybookDatabase PlaybookDatabase { get; init; } = null!;
}

/// <summary>The base of all that tell the computer what something is worth. Each belongs to one battle.</summary>
public abstract class Judge
{
    protected IMatchState State { get; private set; } = null!;
    protected IBattleQuery Query { get; private set; } = null!;
    protected DSLFactory DSL { get; private set; } = null!;
    protected IPathfinders Pathfinders { get; private set; } = null!;

    /// <summary>That of the battle, or of the computer that plays for a person.</summary>
    protected IPseudoRNG Random { get; private set; } = null!;

    protected IAbilitiesDatabase AbilitiesDatabase { get; private set; } = null!;
    protected IDamageCalculations DamageCalculations { get; private set; } = null!;
    protected IUtilitiesDatabase UtilitiesDatabase { get; private set; } = null!;
    protected PlaybookDatabase PlaybookDatabase { get; private set; } = null!;

    public virtual void Init(JudgeServices services) =>
        (State, Query, DSL, Pathfinders, Random, AbilitiesDatabase, DamageCalculations, UtilitiesDatabase, PlaybookDatabase) = (
            services.State, services.Query, services.DSL, services.Pathfinders, services.Random, services.AbilitiesDatabase, services.DamageCalculations,
            services.UtilitiesDatabase, services.PlaybookDatabase);
}
