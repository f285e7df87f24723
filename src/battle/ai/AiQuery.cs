namespace KalnBattle.AI;

/// <summary>Tells which tactic plans the turn of a unit.</summary>
public interface IAiQuery
{
    IAiUnitTactic GetUnitTacticForUnit(IEntity unit);
}

/// <inheritdoc/>
public sealed class AiQuery : IAiQuery
{
    readonly IAiUnitTactic _defaultUnitTactic, _bossUnitTactic, _onlyMoveUnitTactic, _skipTurnUnitTactic, _machineTactic;

    public AiQuery(
        IMatchState state, IEntityServices services, PlaybookDatabase playbookDatabase, IUtilitiesDatabase utilitiesDatabase, IPseudoRNG random,
        bool disableActiveAbilities)
    {
        var query = services.Battle;
        var movement = services.Movement;
        var pathfinders = services.Pathfinders;
        _defaultUnitTactic = disableActiveAbilities
            ? new SkipActiveAbilityUnitTactic(state, query, movement, playbookDatabase, pathfinders, utilitiesDatabase)
            : new DefaultAiUnitTactic(state, query, movement, playbookDatabase, pathfinders, utilitiesDatabase);
        _bossUnitTactic = disableActiveAbilities
            ? new BossSkipActiveAbilityUnitTactic(state, query, movement, playbookDatabase, pathfinders, utilitiesDatabase, random)
            : new BremBossAiUnitTactic(state, query, movement, playbookDatabase, pathfinders, utilitiesDatabase, random);
        _machineTactic = new DefaultMachineTactic(state, query, playbookDatabase);
        _onlyMoveUnitTactic = new OnlyMoveAiUnitTactic(state, query, movement, playbookDatabase, pathfinders, utilitiesDatabase);
        _skipTurnUnitTactic = new SkipTurnAiUnitTactic(state, query, playbookDatabase);
    }

    public IAiUnitTactic GetUnitTacticForUnit(IEntity unit)
    {
        if (unit.IsSteppable() || unit.IsUseless()) return _skipTurnUnitTactic;
        if (unit.IsMachine()) return _machineTactic;
        if (unit.IsBoss()) return _bossUnitTactic;
        return unit.IsNonAttacking() ? _onlyMoveUnitTactic : _defaultUnitTactic;
    }
}
