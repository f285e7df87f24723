namespace KalnBattle.AI;

/// <summary>Lets a boss try its abilities in a fixed order from every position. The boss moves when no ability has a use, even if it was forced to use one.</summary>
public class BremBossAiUnitTactic : ABaseAiUnitTactic
{
    private readonly MovementActionGenerator _movementActionGenerator;
    private readonly BremBossActiveAbilityActionGenerator[] _activeAbilityActionGenerators;

    public BremBossAiUnitTactic(AiServices services) : base(services)
    {
        _movementActionGenerator = new(services);
        _activeAbilityActionGenerators =
        [
            new(type => !PlaybookRegistrations.All.IsComparable(type) && MayUse(type), services),
            new(type => PlaybookRegistrations.All.IsComparable(type) && MayUse(type), services),
        ];
    }

    public override IEnumerator<List<IInputMessage>?> CalculateNextActionForUnit(IEntity unit) =>
        unit.IsDead(State) ? Answer() : Act(
            unit, [.. _activeAbilityActionGenerators, _movementActionGenerator], Query.GetCurrentAndMovablePositionsFor(unit), null, isForced: false);

    public override IEnumerator<List<IInputMessage>?> CalculateAbilityActionForUnit(
        IEntity unit, ActiveAbilityType abilityType, bool allowOnlyMove, int? overrideRange, UtilityDefinition? customUtility) =>
        unit.IsDead(State) ? Answer() : Act(
            unit, [.. _activeAbilityActionGenerators.Select(generator => generator.For(abilityType)), _movementActionGenerator],
            Query.GetCurrentAndMovablePositionsFor(unit, overrideRange: overrideRange), null, isForced: false);

    /// <summary>Bosses ignore actions from given tiles.</summary>
    public override IEnumerator<List<IInputMessage>?> CalculateAbilityActionForUnit(IEntity unit, ActiveAbilityType abilityType, List<IEntity> movementTiles) =>
        Answer();

    public override IEnumerator<List<IInputMessage>?> CalculateMovementForUnit(IEntity unit, int? overrideRange, UtilityDefinition? overrideTileUtility) =>
        Act(unit, [_movementActionGenerator], Query.GetMovablePositionsFor(unit), null, isForced: false);

    protected virtual bool MayUse(ActiveAbilityType type) => IsEnabled(type);
}

/// <summary>Lets a boss only attack, heal, repair and move.</summary>
public sealed class BossSkipActiveAbilityUnitTactic(AiServices services) : BremBossAiUnitTactic(services)
{
    protected override bool MayUse(ActiveAbilityType type) => StaticBattleRules.ActiveAbility.IsRegularAbilityType(type);
}
