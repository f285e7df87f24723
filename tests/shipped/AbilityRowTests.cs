/*
 * Holds the ability rows in the content's testing folder against the loaded battle content. The
 * first test lets each row look for its own fault and then looks for abilities that no row names;
 * the second checks that a scene's name leads to the right one of several similar rows.
 */
using KalnBattle;
using KalnMeta;

namespace Kaln.Shipped.Tests;

public class AbilityRowTests
{
    /// <summary>Rows that no longer hold are all told at once, with what happened instead.</summary>
    [Fact]
    public void EveryAbilityOfEveryUnitDoesWhatItsRowSays()
    {
        var content = GameContent.Load(Folders.Content);
        TestBattleContent battles = new(content);
        var rows = AbilityRow.ReadAll(Path.Combine(Folders.Content, "testing", "abilities"), battles.FindOwner);
        // Rows are tried in parallel on one shared TestBattleContent, so FindFault must bear calls
        // from several threads. AsOrdered keeps the faults in the order of the rows, and OfType
        // drops the nulls of rows that hold.
        var faults = rows.AsParallel().AsOrdered().Select(row => row.FindFault(battles)).OfType<string>().ToList();
        faults.AddRange(battles.Abilities.Except(rows.Select(row => row.Ability)).Select(ability => $"{ability}: there is no row"));
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    /// <summary>Several abilities have names that are much alike.</summary>
    [Theory]
    [InlineData("ability_kelpwen_egg_evolution_test", "KelpwenNpcEggEvolution")]
    [InlineData("ability_dragon_cry_test", "DragonCryRed")]
    [InlineData("ability_rope_hook_quick_slash_test", "QuickSlash")]
    [InlineData("ability_crushing_toss_quick_slash_test", "QuickSlash")]
    [InlineData("ability_rope_hook_test", "RopeHook")]
    [InlineData("ability_precision_shot_test", "PrecisionShot_Attack")]
    [InlineData("ability_storm_of_flensing_blades_test", "StormOfFlensingBlades")]
    [InlineData("trait_flying_test", "Flying")]
    [InlineData("KelpwenEggEvolution", "KelpwenEggEvolution")]
    public void TestersFindARowByTheNameOfTheirScene(string scene, string ability) =>
        Assert.Equal(ability, AbilityRow.Find(AbilityRow.ReadAll(Path.Combine(Folders.Content, "testing", "abilities"), _ => "mirelAmarielle"), scene)?.Ability);
}
