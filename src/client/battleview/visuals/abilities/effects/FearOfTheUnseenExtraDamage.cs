/*
 * Waits a short delay, then leaves the additional hits to the inherited Strike, which shows them
 * with the psychic element.
 */
using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

[Shows(EffectType.FearOfTheUnseen_ExtraDamage)]
public sealed class FearOfTheUnseenExtraDamageEffectVisuals : AdditionalHitsVisuals
{
    public float Delay = 0.2f;

    protected override IEnumerator Hit(List<GroupMessage> damage)
    {
        yield return Utils.Flow.Wait.WaitForSeconds(Delay);
        yield return Strike(damage, Element.Psychic);
    }
}
