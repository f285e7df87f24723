using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>From now on they have eyes for nobody else.</summary>
[Shows(ActiveAbilityType.Taunt)]
public sealed class TauntVisuals() : AddressingVisuals(Move.Curse)
{
    protected override IEnumerator Show()
    {
        yield return Curse();
        AddShield();
        yield return TurnHere(GetRemainingEffectActivationsFor(EffectType.Taunted_OnlySpecificTargets));
    }
}
