/*
 * Turns the first hit target towards the caster and waits for that before the inherited extra
 * attack; without targets the attack starts directly.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The unit strikes back at its attacker.</summary>
[Shows(TriggeredAbilityType.MartialSuperiority), Shows(EffectType.MartialSuperiority_Visual)]
public sealed class MartialSuperiorityVisuals : ExtraAttackVisuals
{
    protected override IEnumerator Show()
    {
        if (HitTargets.Count > 0) yield return Utils.Actions.Rotate.WaitForUnitRotation(Utils.Board.Units.Get(HitTargets[0]), Caster);
        yield return base.Show();
    }
}
