namespace KalnBattle;

/// <summary>Friends around the owner, but not the owner itself, take less psychic damage.</summary>
public sealed class PsychicFortress_DmgReductionEffect() : BonusEffect(TriggeredAbilityType.PsychicFortress)
{
    protected override TargetsSelector Targets => DSL.SurroundingFriends(DSL.Owner, 1, unique: true);

    protected override EffectBonus? AttackDamage =>
        Plus(DSL.Negative(Variable(Var.dmgReduction)), OwnerIsAttacked & DSL.DamageProfileIs(DamageProfileType.Psychic));
}

public sealed class PsychicFortress_ExtraBlockChanceEffect : MultiValueStatEntryEffect
{
    protected override TargetsSelector Targets => DSL.SurroundingFriends(DSL.Owner, 1, unique: true);
}
