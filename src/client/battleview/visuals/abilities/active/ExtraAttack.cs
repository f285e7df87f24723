using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The unit attacks once more with its own weapon.</summary>
[Shows(TriggeredAbilityType.MartialApotheosis, TriggeredAbilityType.MomentShackle_Attack, TriggeredAbilityType.HatefulAssault_ExtraAttack)]
public class ExtraAttackVisuals : StyledPassiveVisuals
{
    protected override AbilityVisualsConfig Config => new(AbilityVisualsOption.NeedsNormalAttackVisuals);

    protected override IEnumerator Show()
    {
        if (HitTargets.Count == 0) yield break;
        yield return Utils.Actions.Rotate.WaitForCasterRotationTowardsInitialTarget();
        // Not all of these abilities name a weapon, and damage of their own may fit none of the unit's weapons.
        var (info, told) = (Utils.Stream.Info, GetInfoMessage(0));
        var isMelee = info.GetIsMeleeFromInfo(told) ?? Utils.Board.Geometry.GetDistance(Caster, GetInitialTarget()) <= 1;
        var isSpecial = info.GetInt(told, TagKey.Attack_Weapon_Use_Special) == 1;
        var profile = Utils.Actions.Attack.GetAttackDamageProfile(told);
        if ((Caster.GetAttackAbilityForPassive() as Brem_NormalAttackVisuals)?.FindWeaponVisualConfig(profile, isMelee, isSpecial) == null) profile = DamageProfileType.None;
        yield return Utils.Actions.Attack.PlayCasterNormalAttackVisuals(HitTargets, profile, isMelee, isSpecial);
    }
}
