/*
 * Answers two events: the owner's death only reports whether it was overkill, while an attack may
 * lead to a jump. The jump ranks nearby walkable tiles with Score, picks one of the best at
 * random, clears it by pushing away whoever stands there, hurts that unit and then moves the
 * owner.
 */
namespace KalnBattle;

/// <summary>Gives the owner a chance to jump away when it is attacked, preferably onto an enemy, which is pushed aside and hurt.</summary>
public sealed class BounceAbility : BaseTriggeredAbility
{
    /// <summary>
    /// With a single enemy in range, tiles without one can be among the three candidates, so the
    /// jump can still miss it.
    /// </summary>
    private const int Candidates = 3;

    public override AbilityPriority Priority => AbilityPriority.Early;
    public override bool AllowForDeadOwner => true;

    /// <summary>
    /// &amp; binds tighter than |, so the chance and the exclusions apply to the attack alone, and
    /// a death of the owner always passes.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitDeath) & DSL.OwnerIsTarget
        | DSL.On(EventTriggerType.Attack, ownerNeedsToBeAlive: false) & DSL.OwnerIsTarget & !DSL.TargetIsOverkilled()
        & !DSL.TriggeringAbilityIs(TriggeredAbilityType.PowerUp_Bomb) & DSL.Maybe(Constant(Const.chance));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => triggerType switch
    {
        EventTriggerType.UnitDeath => DSL.Inform(TagKey.Attack_WasOverkill, DSL.TargetIsOverkilled()),
        EventTriggerType.Attack => DSL.AtomicGroup(Jump(abilityState)),
        _ => DSL.Nothing(),
    };

    private AbilityBehaviour Jump(AbilityState abilityState)
    {
        var around = DSL.Walkable(DSL.SurroundingTiles(DSL.Owner, includeCenter: false, Constant(Const.range)));
        var landing = DSL.Cache(DSL.PickRandomly(DSL.First(DSL.SortByFormula(around, Score), Candidates), 1), matchAbilityEntities: false);
        var victim = DSL.Cache(DSL.Units(landing, unique: true), matchAbilityEntities: false);
        // If the enemy can't be pushed away, the jump ends next to it.
        var destination = DSL.Cache(DSL.First(DSL.FreeTilesOrAdjacentFreeTiles(landing), 1), matchAbilityEntities: false);
        return DSL.PushToPrioritizedTiles(DSL.Owner, victim, DSL.CanAddUnit(DSL.AdjacentTiles(landing)), knockbackDamage: true)
            & DSL.AttackWithAttackDamage(
                DSL.Owner, victim, MinMaxDamage(abilityState), GetDamageProfileOrDefault(DamageProfileType.Physical), 1, AbilityType)
            & DSL.If(destination, DSL.DisplaceUnit(DSL.Owner, DSL.Owner, destination, knockbackDamage: false));
    }

    /// <summary>
    /// Ranks an enemy's tile 2 if there is a free tile beside it and 1 if not, objects and
    /// steppables -1, anything else 0.
    /// </summary>
    private IAmountFormula Score => DSL.ConditionalAmount(
        DSL.AmountIsGreaterThanZero(DSL.Enemies(DSL.Owner, DSL.ActiveTarget)) & !DSL.IsEmptyOrSteppable(DSL.ActiveTarget),
        DSL.ConditionalAmount(DSL.HasAdjacentFreeTiles(DSL.ActiveTarget), DSL.Two, DSL.One),
        DSL.ConditionalAmount(DSL.IsObjectOrSteppable(DSL.ActiveTarget), DSL.MinusOne, DSL.Zero));
}
