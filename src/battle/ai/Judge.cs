using KalnCore;

namespace KalnBattle.AI;

/// <summary>The services of playbooks and utilities. There is one set for each kind of player, with its own random generator.</summary>
public sealed record JudgeServices(
    IMatchState State, IBattleQuery Query, DSLFactory DSL, IPathfinders Pathfinders, IPseudoRNG Random, IAbilitiesDatabase AbilitiesDatabase,
    IDamageCalculations DamageCalculations)
{
    public IUtilitiesDatabase UtilitiesDatabase { get; init; } = null!;
    public PlaybookDatabase PlaybookDatabase { get; init; } = null!;
}

/// <summary>Base of playbooks and utilities. Each object belongs to one battle.</summary>
public abstract class Judge
{
    protected IMatchState State { get; private set; } = null!;
    protected IBattleQuery Query { get; private set; } = null!;
    protected DSLFactory DSL { get; private set; } = null!;
    protected IPathfinders Pathfinders { get; private set; } = null!;

    /// <summary>The generator of the battle, or a separate one when the computer plays for a human player.</summary>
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
