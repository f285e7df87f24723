/*
 * Splits one charge into three steps that must run in order. Before the owner's ability, a charge
 * flag is stored on the owner. After it, the flag is read and units are spawned around the target.
 * At the start of the owner's turn its children are removed.
 */
namespace KalnBattle;

// Spawns units that attack together with the charging owner. They are removed in its next turn.

/// <summary>Stores before the attack whether the owner charges, because it may not count as charging afterwards.</summary>
public sealed class AggressiveOnslaught_PrepareAbility : BaseTriggeredAbility
{
    public static readonly string IS_CHARGING_KEY = "IsCharging";

    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.PreUnitAbility) & DSL.OwnerIsCaster;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.SetPersistentData(
        AbilityType, DSL.Owner, DSL.Get(IS_CHARGING_KEY), DSL.IsCharging(DSL.Caster, DSL.Target, UnitSelectionType.OnlyTargetable));
}

public sealed class AggressiveOnslaught_SummonAbility : BaseTriggeredAbility
{
    public override AbilityPriority Priority => AbilityPriority.Late;

    /// <summary>
    /// Either the stored flag or a live check is enough, so a charge that can no longer be
    /// recognised after the attack still counts.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitAbility) & DSL.OwnerIsCaster
        & (DSL.IsPersistentData(TriggeredAbilityType.AggressiveOnslaught, DSL.Owner, DSL.Get(AggressiveOnslaught_PrepareAbility.IS_CHARGING_KEY))
            | DSL.IsCharging(DSL.Caster, DSL.Target, UnitSelectionType.OnlyTargetable));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // Takes the free tiles beside the target that are nearest to the owner, up to nrOfSummons.
        // Fewer free tiles mean fewer units.
        var tiles = DSL.Cache(DSL.First(GetPossibleSpawnTiles(), GetMaxSummon()), matchAbilityEntities: false);
        // Each spawned unit, here the ActiveTarget, attacks the owner's target at once if it is
        // able to.
        return DSL.Spawn(
            DSL.Caster, tiles, Config.GetStringConstant(Const.unitId),
            SummonOptions(abilityState) with { Behaviour = DSL.UseNormalAttackIfAble(DSL.ActiveTarget, DSL.Target, AbilityType) });
    }

    private TargetsSelector GetPossibleSpawnTiles() => DSL.SortByDistance(DSL.CanAddUnit(DSL.AdjacentTiles(DSL.TargetTiles)), DSL.Caster);
    private IAmountFormula GetMaxSummon() => Constant(Const.nrOfSummons);
}

public sealed class AggressiveOnslaught_UnsummonAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnStart_EffectActivation) & DSL.IsOwnersTurn() & DSL.AmountIsGreaterThanZero(DSL.Children(DSL.Owner));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.RemoveUnit(DSL.Children(DSL.Owner));
}
