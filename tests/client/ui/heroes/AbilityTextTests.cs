/*
 * Checks that ability descriptions get their numbers: the current-level text of each ability of
 * the released units, machines of war included, is written into one reused label, and texts that
 * still hold a placeholder are gathered. The assertion comes after both loops, so a single failure
 * lists the gaps together.
 */
using Engine;
using KalnBattle;

namespace KalnClient.Tests;

public sealed class AbilityTextTests : IDisposable
{
    readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    /// <summary>One label tells of many abilities, one after the other, and must not fill a gap with the number of the last.</summary>
    [Fact]
    public void DescriptionsHaveAllTheirNumbersAndNoneOfAnotherAbility()
    {
        var units = new HeroDetailsPage().Begin(HeroDetailsPage.New).Player.UnitProgression;
        var label = new SceneObject("Text", typeof(RectTransform)).Add<TextLabel>().SceneObject.Add<Localize>();
        List<string> gaps = [];
        foreach (var id in units.GetIdsOfAllLockedAndUnlockedUnits(onlyReleased: true, excludeMachinesOfWar: false))
        {
            var unit = units.GetUnit(id);
            foreach (var ability in unit.GetAbilities())
            {
                KalnLocalization.Abilities.CurrentLevelDescription(label, ability.Id!, unit.GetAbilityConfig(ability.Id!), id, isReleased: true, ability.IsActive);
                // A leftover "{[" is the start of a placeholder that found no number.
                if (label.Label.Text.Contains("{[")) gaps.Add($"{ability.Id}: {label.Label.Text}");
            }
        }
        Assert.Empty(gaps);
    }
}
