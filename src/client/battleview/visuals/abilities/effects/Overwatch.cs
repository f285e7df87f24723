using System.Collections;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

[Shows(EffectType.Overwatch_AutoAttack)]
public sealed class OverwatchEffectVisuals() : PosingEffectVisuals("OverwatchPosition")
{
    private const float JustShot = 4;
    private float _spentAt = float.MinValue;

    protected override IEnumerator DeactivateEffectInternal()
    {
        _spentAt = Clock.Now;
        return base.DeactivateEffectInternal();
    }

    /// <summary>Whoever is ready again after a shot has an ability to thank for it.</summary>
    protected override IEnumerator ActivateEffectInternal()
    {
        if (Clock.Now - _spentAt is >= 0 and < JustShot) AbilitySigns.Show(Views, TargetUnit, SignOf(TargetUnit), Element.Steel, 0.8f);
        return base.ActivateEffectInternal();
    }

    /// <summary>What keeps somebody on watch after a shot, if anything does.</summary>
    internal static string? SignOf(AUnitView? unit) =>
        unit!.IsNullOrDisposed() ? null : unit!.GetAbility(TriggeredAbilityType.FiringPosition) != null ? "sandbags" : unit.GetAbility(TriggeredAbilityType.InescapableDeath) != null ? "reaper" : null;
}
