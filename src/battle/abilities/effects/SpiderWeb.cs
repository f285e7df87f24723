/*
 * Applying the effect runs the base tile block first, then hangs a defence modifier on the target
 * as a sub-effect. The trigger decides which departures or deaths count, and the behaviour answers
 * by removing the whole effect.
 */
namespace KalnBattle;

/// <summary>Holds the units on the tile and weakens their defence. The web is destroyed when one of them leaves or dies.</summary>
public sealed class SpiderWebEffect()
    : BlockTileMovementEffect(TileBlockingType.EnterAndExit, TriggeredAbilityType.SpiderWebDefenseBonus, UnitAffinity.Green)
{
    public static AbilityTrigger IsUnitAffectedTrigger(DSLFactory dsl, TargetsSelector unit) =>
        !dsl.IsLikeFlying(unit) & !dsl.HasAffinity(unit, UnitAffinity.Green);

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect)
    {
        base.ApplyInternal(owner, target, effect);
        // The amount is read from the config here and handed over as a static modifier.
        AddSubEffectWithSameTurns(
            effect, target,
            AddStatModifierEffectBehaviour.StatModifierBuilder(
                isDynamic: false, StatType.Defense, Config.GetNumberConstant(Const.DefenseBonus), isHidden: false),
            EffectType.SpiderWeb_DefenseReduction);
    }

    /// <summary>
    /// The affected test stands outside the "or", so a flying or Green unit neither breaks the web
    /// by leaving nor by dying.
    /// </summary>
    protected override AbilityTrigger ReactsWhen =>
        ((DSL.On(EventTriggerType.UnitPositionChanged_2) & DSL.OwnerIsCasterTile) |
            (DSL.OnDeath(triggerOnOverkill: true, triggerOnSteppable: false) & DSL.AreEqual(DSL.Owner, DSL.Tiles(DSL.Target)))) &
        IsUnitAffectedTrigger(DSL, DSL.Target);

    public override TargetsSelector TargetExecuteFor() => DSL.Units(DSL.Owner, unique: true);

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        GetRemoveEffectBehaviour(effect);
}
