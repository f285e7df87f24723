/*
 * Plays the curse to its end before the teleport, so the fear spreads while the caster still
 * stands there.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The caster disappears and leaves fear behind.</summary>
[Shows(ActiveAbilityType.FearOfTheUnseen)]
public sealed class FearOfTheUnseenVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        Utils.Effects.Camera.PlayMinorCameraShake();
        yield return Curse();
        yield return Teleport();
    }
}
