using Engine;
using KalnBattle;

namespace KalnClient.Tests;

public sealed class AbilityTextTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public AbilityTextTests() => ContentTexts.Start(Path.GetDirectoryName(ContentFolder.Of("game"))!);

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
                var numbers = unit.GetAbilityConfig(ability.Id!);
                KalnLocalization.Abilities.CurrentLevelDescription(label, ability.Id!, numbers, id, isReleased: true, ability.IsActive);
                foreach (var text in (string[])[label.Label.Text, HudTexts.AbilityDescription(ability.Id!, numbers!, isEnemy: false), HudTexts.AbilityDescription(ability.Id!, numbers!, isEnemy: true)])
                    if (text.Contains("{[")) gaps.Add($"{ability.Id}: {text}");
            }
        }
        Assert.Empty(gaps);
    }

    /// <summary>Whoever taps the sign of an enemy's ability reads what it does, also where the trade brings it.</summary>
    [Fact]
    public void AbilitiesOfAllUnitsAreDescribed()
    {
        var units = new HeroDetailsPage().Begin(HeroDetailsPage.New).Player.UnitProgression;
        var abilities = units.GetAllNpcsAtLevel(1).Concat(units.GetSummonUnits()).SelectMany(unit => unit.GetAbilities()).Where(ability => ability.IsActive
            ? StaticBattleRules.ActiveAbility.IsPlayerUsable(ability.Id!) : StaticBattleRules.TriggeredAbility.IsPlayerUsable(ability.Id!)).Select(ability => ability.Id!);
        List<string> mute = [.. abilities.Append(nameof(ActiveAbilityType.Repair)).Distinct().Where(id => !Terms.Has(KalnLocalization.Abilities.CurrentLevelDescriptionTerm(id)))];
        Assert.Empty(mute);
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
                var told = "";
                var last = ((KalnMeta.UnitProgression)units).GetMaxAbilityLevel(ability.Id, units.IsMachineOfWar(id)).GetValue();
                for (var level = 1; level <= last; level++)
                {
                    KalnLocalization.Abilities.CurrentLevelDescription(label, ability.Id!, units.GetAbilityConfig(id, ability.Id!, new(level), 0), id, isReleased: true, ability.IsActive);
                    var text = label.Label.Text;
                    if (text == told) same.Add($"{id} {ability.Id} {level}: {text}");
                    told = text;
                }
            }
        Assert.True(same.Count == 0, string.Join('\n', same));
    }
}
