/*
 * A kill by the owner adds TheBetrayer effect, and from then on TheBetrayer_TakeTurnAbility acts
 * for the owner at the start of its turns while the effect is present. TheBetrayer_AttackAbility
 * depends on a melee attack by the owner, not on that effect. Both attacking abilities cache one
 * target and pass it to GetDamageBehaviour. They also report under Is_Automatic_Activation: 1 for
 * the turn that is taken over, 0 for the extra strike.
 */
namespace KalnBattle;

public sealed class TheBetrayer_AddEffectAbility : ATheBetrayerAbility
{
    /// <summary>
    /// The check for the effect keeps further kills from adding it again while it is there.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OnDeath(triggerOnOverkill: true, triggerOnSteppable: false) & DSL.OwnerIsActor & !DSL.HasEffect(DSL.Owner, EffectType.TheBetrayer);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => AddToOwner(EffectType.TheBetrayer);
}

/// <summary>After a melee attack, the owner also strikes an adjacent enemy, not necessarily the same one.</summary>
public sealed class TheBetrayer_AttackAbility : ATheBetrayerAbility
{
    public override bool AllowForDeadOwner => true;

    private TargetsSelector PossibleTargets => GetValidDamageTargets(DSL.AdjacentEnemies(DSL.Caster, unique: true));

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.NormalAttack, ownerNeedsToBeAlive: false) & DSL.IsMeleeAttack() & DSL.OwnerIsActor
        & DSL.AmountIsGreaterThanZero(PossibleTargets);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var best = DSL.SortTargetsByDamagePredictionSelector(
            DSL.Owner, PossibleTargets, DSL.Direct((AbilityOrEffect)AbilityType), GetAttackDamage(abilityState), DSL.One,
            DSL.Direct(GetAttackDamageProfile()), UnitSelectionType.Any);
        // Forced targets among the possible ones take precedence; the damage prediction decides
        // only when there are none.
        var target = DSL.Cache(
            DSL.First((PossibleTargets & DSL.ForcedAttackTargets(DSL.Caster)).Otherwise(best), 1), matchAbilityEntities: false);
        return DSL.Inform(TagKey.Is_Automatic_Activation, 0) & GetDamageBehaviour(abilityState, target);
    }
}

/// <summary>The owner attacks the nearest enemy in reach, or else the nearest friend in reach. When there is neither, it moves toward the nearest unit.</summary>
public sealed class TheBetrayer_TakeTurnAbility : ATheBetrayerAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnStart_Actions) & DSL.IsOwnersTurn() & DSL.HasEffect(DSL.Owner, EffectType.TheBetrayer);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var movable = DSL.MovableTilesInRange(DSL.Caster, DSL.CasterTile, Variable(Var.range, abilityState));
        // The caster's own tile is included, so units already beside it count as in reach without
        // a move.
        var inReach = DSL.Units(DSL.AdjacentTiles(DSL.CasterTile + movable), unique: true);
        var (enemies, friends) = (DSL.AttackableEnemies(DSL.Caster), DSL.AttackableFriends(DSL.Caster));
        // Reach outranks hostility: a friend in reach is chosen before an enemy out of reach. The
        // target is cached because the owner moves afterwards, and a new search from its new tile
        // could find another unit.
        var target = DSL.Cache(
            DSL.First(Nearest(enemies & inReach).Otherwise(Nearest(friends & inReach)).Otherwise(Nearest(enemies)).Otherwise(Nearest(friends)), 1),
            matchAbilityEntities: false);

        var besideTarget = DSL.AdjacentTiles(target);
        // Tiles beside the target are preferred; if none can be reached, all movable tiles
        // compete. The shortest remaining path to the target's surroundings comes first.
        var destinations = DSL.SortByFormula(
            DSL.SortTilesByUtility((movable & besideTarget).Otherwise(movable), DSL.Owner, UtilityType.MovementSuggestion),
            DSL.MinPathLength(DSL.Owner, DSL.ActiveTarget, besideTarget), ascending: true);
        var isBeside = DSL.IsAdjacent(DSL.Owner, target);
        // Without a target nothing happens, not even the report. The adjacency condition serves
        // twice: first to skip a needless move, then, after the move, to allow the attack only if
        // the owner got there.
        return DSL.If(
            target,
            DSL.Inform(TagKey.Is_Automatic_Activation, 1) & DSL.If(!isBeside, DSL.MoveUnit(DSL.Owner, DSL.First(destinations, 1)))
            & DSL.If(isBeside, GetDamageBehaviour(abilityState, target)));
    }

    /// <summary>The nearest of the units. Objects only count when there is nothing else.</summary>
    private TargetsSelector Nearest(TargetsSelector units) => DSL.Nearest(
        GetValidDamageTargets(DSL.UnitsWithoutTrait(units, UnitTrait.Object).Otherwise(units)), DSL.CasterTile, DSL.Caster, DistanceType.PathLength);
}
