using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Health flows between the units until all of them have the same amount.</summary>
[Shows(TriggeredAbilityType.Harmonize)]
public sealed class HarmonizeVisuals() : StyledPassiveVisuals(acts: true)
{
    private List<UnitView> Others => [.. GetRemainingHealthChangingUnits().Union(GetRemainingArmorChangingUnits()).Where(unit => unit != Caster)];
    protected override bool IsAlwaysSeen => Others.Count > 0;

    /// <summary>The ability is skipped if there are no other units. Without a group this isn't known yet.</summary>
    protected override AbilityVisualsConfig Config => MainGroup == null || Others.Count > 0 ? base.Config : new(base.Config.Options | AbilityVisualsOption.Skip);

    protected override IEnumerator Show()
    {
        var others = Others;
        foreach (var unit in others) Utils.Flow.Wait.StartManagedCoroutine(TurnHere([unit]));
        return this.Send([.. others.Select(unit => ((IBoardElementView)unit, "bless"))], Element);
    }
}
