namespace KalnBattle;

/// <summary>When the owner kills an enemy, a decoy appears in the enemy's place, and adjacent friends of the enemy may be frightened.</summary>
public sealed class CosmicHorror_OnKillAbility : BaseTriggeredAbility
{
    public override AbilityPriority Priority => AbilityPriority.Last;

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitDefeated) & DSL.OwnerIsActor & DSL.AreEnemies(DSL.Owner, DSL.Target) & !DSL.HasTrait(DSL.Target, UnitTrait.Steppable);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var place = DSL.First(DSL.Nearest(DSL.FreeTilesOrAdjacentFreeTiles(DSL.Tiles(DSL.Target)), DSL.Owner), 1);
        var witnesses = DSL.Enemies(DSL.Owner, DSL.TilesAtDistance(DSL.Target, DSL.One));
        return DSL.Spawn(DSL.Owner, place, Config.GetStringConstant(Const.unitToSpawn), default)
            & DSL.Maybe(
                unit => DSL.TriggerAbility(unit, TriggeredAbilityType.BattleFatigue, DSL.Actor, DSL.Caster, DSL.Target)
                    & DSL.AddEffect(EffectType.Pinned, AbilityStateReference, DSL.Owner, unit),
                witnesses, Variable(Var.chance, abilityState));
    }
}

/// <summary>Heals the owner when it moves onto one of its decoys.</summary>
public sealed class CosmicHorror_OnMoveAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.PostUnitKill) & DSL.OwnerIsActor & DSL.AreFriends(DSL.Owner, DSL.Target) & DSL.HasTrait(DSL.Target, UnitTrait.Decoy);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.Heal(DSL.Owner, DSL.Owner, Variable(Var.hp, abilityState));
}
