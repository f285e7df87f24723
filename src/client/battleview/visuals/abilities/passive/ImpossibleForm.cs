/*
 * Shows a ward at the caster and a shine between its middle and the attacker, who is looked up in
 * the info message at index 0.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>A barrier appears between the attacker and the unit for a moment.</summary>
[Shows(TriggeredAbilityType.ImpossibleForm), Shows(EffectType.ImpossibleForm, EffectType.ImpossibleForm_Visual)]
public sealed class ImpossibleFormVisuals : StyledPassiveVisuals
{
    protected override bool IsAlwaysSeen => Attacker != null;
    private UnitView? Attacker => Utils.Stream.Info.GetUnit(GetInfoMessage(0), TagKey.Caster_Id);

    protected override IEnumerator Show()
    {
        // Both ends need a view that isn't disposed, otherwise nothing is drawn.
        if (Attacker is not { IsDisposed: false } attacker || Caster.IsNullOrDisposed()) yield break;
        ShowAt(Caster, "ward");
        Shine(StyledVisualsExtensions.MiddleOf(Caster), attacker, 0.8f);
    }
}
