/*
 * Checks the texts that tell players what abilities do: those of heroes, of enemies, opponents and
 * summoned units, and of each level in turn. The tests take their units from the progression of a
 * new hero details page, have descriptions written into a label or returned by HudTexts, and
 * gather bad ones in a list, so that one failure names them all. A "{[" left in a text marks a
 * number that was not filled in.
 */
using Engine;
using KalnClient;
using KalnMeta;

namespace Kaln.Shipped.Tests;

public sealed class AbilityTextTests : IDisposable
{
    /// <summary>
    /// Field initializers run before the constructor's body, so the world exists before the texts
    /// start. xUnit makes a new instance for each test, and with it a new world, which Dispose
    /// ends.
    /// </summary>
    private readonly World _world = new(new(540, 960));

    public AbilityTextTests() => ContentTexts.Start(Folders.Content);

    public void Dispose() => _world.Dispose();

    /// <summary>One label tells of many abilities, one after the other, and must not fill a gap with the number of the last.</summary>
    [Fact]
    public void DescriptionsHaveAllTheirNumbersAndNoneOfAnotherAbility()
    {
        var units = new HeroDetailsPage().Begin(HeroDetailsPage.New).Player.UnitProgression;
        var label = new SceneObject("Text", typeof(RectTransform)).Add<TextLabel>().SceneObject.Add<Localize>();
        List<string> gaps = [];
        // Counts abilities whose wording depends on isEnemy. With none, the flag would change
        // nothing and the comparison of gaps alone would not show it, so the last assertion asks
        // for at least one.
        var ofEnemies = 0;
        foreach (var id in units.GetIdsOfAllLockedAndUnlockedUnits(onlyReleased: true, excludeMachinesOfWar: false))
        {
            var unit = units.GetUnit(id);
            foreach (var ability in unit.GetAbilities())
            {
                var numbers = unit.GetAbilityConfig(ability.Id!);
                KalnLocalization.Abilities.CurrentLevelDescription(label, ability.Id!, numbers, id, isReleased: true, ability.IsActive);
                foreach (var text in (string[])[label.Label.Text, HudTexts.AbilityDescription(ability.Id!, numbers!, isEnemy: false), HudTexts.AbilityDescription(ability.Id!, numbers!, isEnemy: true)])
                    if (text.Contains("{[")) gaps.Add($"{ability.Id}: {text}");
                // "You" would be the wrong one.
                if (HudTexts.AbilityDescription(ability.Id!, numbers!, isEnemy: false) != HudTexts.AbilityDescription(ability.Id!, numbers!, isEnemy: true)) ofEnemies++;
            }
        }
        Assert.True(gaps.Count == 0, string.Join('\n', gaps));
        Assert.InRange(ofEnemies, 1, int.MaxValue);
    }

    /// <summary>Whoever looks at an enemy, an opponent's hero or something that was summoned reads what its abilities do, with their numbers.</summary>
    [Fact]
    public void AbilitiesOfOthersAreDescribed()
    {
        var units = new HeroDetailsPage().Begin(HeroDetailsPage.New).Player.UnitProgression;
        var opponents = units.GetIdsOfAllLockedAndUnlockedUnits(onlyReleased: true, excludeMachinesOfWar: false).Select(id => new CalculatedStatsUnitModel(id, 3, 3, new(5), new(5), default, default, units));
        List<string> gaps = [];
        foreach (var unit in units.GetAllNpcsAtLevel(1).Concat(units.GetSummonUnits()).Concat(opponents))
            foreach (var row in new DynamicTooltipDefinition().AddUnit(unit).Components.OfType<DynamicTooltipAbility>())
            {
                var id = $"{row.Ability}";
                // A description without a term becomes an empty text here, which the next line
                // reports just like a gap, together with the unit it belongs to.
                var text = Terms.Has(KalnLocalization.Abilities.CurrentLevelDescriptionTerm(id)) ? HudTexts.AbilityDescription(id, row.CurrentAbilityConfig!, isEnemy: true) : "";
                if (text == "" || text.Contains("{[")) gaps.Add($"{unit.Id} {id}: {text}");
            }
        Assert.True(gaps.Count == 0, string.Join('\n', gaps));
    }

    /// <summary>Tokens and gold that change no word of it would be lost.</summary>
    [Fact]
    public void EachLevelOfAHerosAbilityTellsOfMore()
    {
        var units = new HeroDetailsPage().Begin(HeroDetailsPage.New).Player.UnitProgression;
        var label = new SceneObject("Text", typeof(RectTransform)).Add<TextLabel>().SceneObject.Add<Localize>();
        List<string> same = [];
        foreach (var id in units.GetIdsOfAllLockedAndUnlockedUnits(onlyReleased: true, excludeMachinesOfWar: false))
            foreach (var ability in units.GetUnit(id).GetAbilities())
            {
                // Starting from an empty text means that an empty description at level 1 is
                // reported too. After that each level is compared only with the one before it:
                // texts A, A, B report level 2, while A, B, A pass.
                var told = "";
                var last = ((KalnMeta.UnitProgression)units).GetMaxAbilityLevel(ability.Id, units.IsMachineOfWar(id)).GetValue();
                for (var level = 1; level <= last; level++)
                {
                    // The numbers are asked for at the level of the loop, not at the one the unit
                    // has now.
                    KalnLocalization.Abilities.CurrentLevelDescription(label, ability.Id!, units.GetAbilityConfig(id, ability.Id!, new(level), 0), id, isReleased: true, ability.IsActive);
                    var text = label.Label.Text;
                    if (text == told) same.Add($"{id} {ability.Id} {level}: {text}");
                    told = text;
                }
            }
        Assert.True(same.Count == 0, string.Join('\n', same));
    }
}
