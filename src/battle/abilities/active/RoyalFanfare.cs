namespace KalnBattle;

/// <summary>Strengthens friends next to the caster for a while. Summoned ones attack at once.</summary>
public sealed class RoyalFanfareAbility() : ADeprecatedActiveAbility(TargetingOptions.SelfCastIfFriendAdjacentOptions, AbilityAttackType.Others)
{
    public TargetsSelector FriendlyTargets() => DSL.Cache(DSL.AdjacentFriends(DSL.Owner, DSL.CasterTile, unique: true));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        var friends = FriendlyTargets();
        return DSL.AddStaticStatModifierEffect(friends, EffectType.RoyalFanfare_ExtraDmg, StatType.Attack, Variable(Var.extraDmg, abilityState), turns: 2)
            + MoreChance(EffectType.RoyalFanfare_ExtraBlockChance, StatType.BlockChance)
            + MoreChance(EffectType.RoyalFanfare_ExtraCritChance, StatType.CriticalChance)
            + DSL.PerformAIAction(DSL.UnitsWithTrait(friends, UnitTrait.Summon), actAsAGroup: true, forced: true);

        // Only units that have such a chance at all get more of it.
        AbilityBehaviour MoreChance(EffectType effect, StatType chance) => DSL.AddStaticStatModifierEffect(
            DSL.UnitsWithStatBiggerThan(friends, chance, StatPart.Initial, DSL.Zero), effect, chance, Variable(Var.extraChance, abilityState), turns: 2);
    }
}
