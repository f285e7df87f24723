using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Life flows from one to the others until all have the same.</summary>
[Shows(TriggeredAbilityType.Harmonize)]
public sealed class HarmonizeVisuals() : StyledPassiveVisuals(acts: true)
{
    private List<UnitView> Others => [.. GetRemainingHealthChangingUnits().Union(GetRemainingArmorChangingUnits()).Where(unit => unit != Caster)];
    protected override bool IsAlwaysSeen => Others.Count > 0;

    /// <summary>Whoever shares with nobody has nothing to show. Some ask before it is known.</summary>
    protected override AbilityVisualsConfig Config => MainGroup == null || Others.Count > 0 ? base.Config : new(base.Config.Options | AbilityVisualsOption.Skip);

    protected override IEnumerator Show()
    {
        var others = Others;
        foreach (var unit in others) Utils.Flow.Wait.StartManagedCoroutine(TurnHere([unit]));
        return this.Send([.. others.Select(unit => ((IBoardElementView)unit, "bless"))], Element);
    }
}
