/*
 * Plays the rows of all abilities side by side and gathers broken rows and abilities without a row
 * into one message.
 */
using KalnBattle;
using KalnMeta;

namespace Kaln.Tests;

public class AbilityRowTests
{
    /// <summary>Rows that no longer hold are all told at once, with what happened instead.</summary>
    [Fact]
    public void EveryAbilityOfEveryUnitDoesWhatItsRowSays()
    {
        var content = GameContent.Load(Folders.Content);
        TestBattleContent battles = new(content);
        var rows = AbilityRow.ReadAll(Path.Combine(Folders.Content, "testing", "abilities"), battles.FindOwner);
        // A row that holds gives null, which OfType drops, and AsOrdered keeps the faults in the
        // order of the rows.
        var faults = rows.AsParallel().AsOrdered().Select(row => row.FindFault(battles)).OfType<string>().ToList();
        faults.AddRange(battles.Abilities.Except(rows.Select(row => row.Ability)).Select(ability => $"{ability}: there is no row"));
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }
}
