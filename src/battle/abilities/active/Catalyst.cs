/*
 * Adds three timed stat modifiers to the same group of friends, leaving out the caster.
 */
namespace KalnBattle;

/// <summary>Strengthens armour and blocks of all the caster's friends of one faction for two turns.</summary>
public sealed class CatalystAbility() : AActiveAbility(TargetingOptions.SelfCastIfValidCasterTargetingOptions, AbilityAttackType.Others)
{
    private const int Turns = 2;

    public TargetsSelector GetEffectTargetsSelector() =>
        DSL.UnitsFromFaction(DSL.Friends(DSL.Caster, DSL.AllAliveUnits()), Config.GetStringConstant(Const.factionId)) - DSL.Caster;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // The cache lets the three modifiers share one selection of units.
        var targets = DSL.Cache(GetEffectTargetsSelector());
        // Block chance comes from a constant, the same for each ability state, while armour and
        // block damage are variables read for the given state. All three last for the same number
        // of turns, so they run out together.
        Execute(
            DSL.AddStaticStatModifierEffect(
                targets, EffectType.Catalyst_ExtraArmor_Effect, StatType.FixedArmor, Variable(Var.extraArmor, abilityState), Turns)
            + DSL.AddStaticStatModifierEffect(
                targets, EffectType.Catalyst_ExtraBlockChance_Effect, StatType.BlockChance, Constant(Const.blockChance), Turns)
            + DSL.AddStaticStatModifierEffect(
                targets, EffectType.Catalyst_ExtraBlockDamage_Effect, StatType.BlockDamage, Variable(Var.blockDmg, abilityState), Turns),
            entities);
    }
}
