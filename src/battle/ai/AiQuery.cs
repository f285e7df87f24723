/*
 * Maps each unit to one of five tactics, which are created once per AiQuery and shared by the
 * units it is asked about. Disabling active abilities swaps only the default and the boss tactic.
 */
namespace KalnBattle.AI;

/// <summary>Tells which tactic plans the turn of a unit.</summary>
public interface IAiQuery
{
    IAiUnitTactic GetUnitTacticForUnit(IEntity unit);
}

/// <inheritdoc/>
public sealed class AiQuery(AiServices services, bool disableActiveAbilities) : IAiQuery
{
    private readonly IAiUnitTactic _defaultUnitTactic = disableActiveAbilities ? new SkipActiveAbilityUnitTactic(services) : new DefaultAiUnitTactic(services);
    private readonly IAiUnitTactic _bossUnitTactic = disableActiveAbilities ? new BossSkipActiveAbilityUnitTactic(services) : new BremBossAiUnitTactic(services);
    private readonly IAiUnitTactic _machineTactic = new DefaultMachineTactic(services);
    private readonly IAiUnitTactic _onlyMoveUnitTactic = new OnlyMoveAiUnitTactic(services);
    private readonly IAiUnitTactic _skipTurnUnitTactic = new SkipTurnAiUnitTactic(services);

    public IAiUnitTactic GetUnitTacticForUnit(IEntity unit)
    {
        // The first match wins: a machine that is also steppable skips its turn, and a boss that
        // does not attack still gets the boss tactic.
        if (unit.IsSteppable() || unit.IsUseless()) return _skipTurnUnitTactic;
        if (unit.IsMachine()) return _machineTactic;
        if (unit.IsBoss()) return _bossUnitTactic;
        return unit.IsNonAttacking() ? _onlyMoveUnitTactic : _defaultUnitTactic;
    }
}
