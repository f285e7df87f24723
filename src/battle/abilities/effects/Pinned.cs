/*
 * Slows a pinned unit through a stat change, which ApplyInternal makes and RevertInternal resets,
 * and lowers its damage through a bonus on its own attacks.
 */
namespace KalnBattle;

/// <summary>A pinned unit moves less, deals less damage and can't keep overwatch.</summary>
public sealed class PinnedEffect() : BonusEffect(EffectType.Pinned, UnitEffectType.Negative)
{
    private static readonly Stat _movement = new(StatType.Movement, StatPart.Modification);

    protected override bool CanBeImmuneTo => true;
    /// <summary>
    /// A unit with the BulwarkArmour trait never meets this condition.
    /// </summary>
    protected override AbilityTrigger ActiveWhen => !DSL.HasTrait(DSL.Owner, UnitTrait.BulwarkArmour);

    protected override EffectBonus? AttackDamage =>
        PercentLess(BattleNumber(EffectConfigType.pinnedDmgReductionPct), OwnerAttacks) with { AbilityOrEffect = null };

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect)
    {
        // Overwatch is switched off once, on applying; RevertInternal does not switch it on again.
        ExecuteBehaviour(DSL.DeactivateEffect(DSL.Owner, EffectType.Overwatch_AutoAttack), owner, target, effect);
        // The configured reduction is positive, hence the minus: 2 becomes a change of -2.
        ChangeStat(target, effect, _movement, -Query.GetEffectConfig(EffectConfigType.pinnedMovementReduction));
    }

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) =>
        ChangeStat(target, effect, new(StatType.Movement, StatPart.ResetModification), 0);
}
