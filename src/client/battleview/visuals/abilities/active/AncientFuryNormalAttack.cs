using KalnBattle;

namespace KalnClient;

/// <summary>Fires a rocket at each target, and bolts for all further hits.</summary>
[Shows(ActiveAbilityType.AncientFury_NormalAttack)]
public sealed class AncientFuryNormalAttackVisuals : SpecialNormalAttackVisuals
{
    /// <summary>Shows rings around the caster instead of an object, because at close range there is no way to fly.</summary>
    protected override void ShowBlow(IBoardElementView? struck)
    {
        ShowAt(Caster, "ring", 1.5f);
    }

    protected override void AttackTarget(int index, float delay, bool executeAllRemainingHits)
    {
        var usual = _weaponWeaponVisualConfig;
        if (usual?.AttackProjectile != null && TryGetTargetByNumber(index) is { } target && HitTargets.FindIndex(other => other.EntityId == target.EntityId) == index)
            _weaponWeaponVisualConfig = new()
            {
                AnimationType = usual.AnimationType, AttackProjectile = AbilityArt.Projectile(Element, isHeavy: true, Thing), AlignHitToProjectileDirection = true, HitEffectScale = usual.HitEffectScale,
                MinimumCameraShake = AbilityVisualsUtils.CameraShake.Minor, SoundConfig = usual.SoundConfig,
            };
        base.AttackTarget(index, delay, executeAllRemainingHits);
        _weaponWeaponVisualConfig = usual;
    }
}
