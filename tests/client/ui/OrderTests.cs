/*
 * Opens a page for the named entry of _lists and checks that its rows stand from top to bottom in
 * falling worth. An entry gives the page, its state, the row widgets and a function that works out
 * a row's worth from the words seen on it. Those functions pick words by index, so a label added
 * to a row widget can shift what they read.
 */
using System.Globalization;
using Engine;
using KalnMeta;

namespace KalnClient.Tests;

/// <summary>What matters most stands first in a list.</summary>
public sealed class OrderTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    /// <summary>The page, its state, the rows of the list, and what each is worth by the words on it.</summary>
    private static readonly Dictionary<string, (Func<MenuPage> Page, string State, Func<IEnumerable<Component>> Rows, Func<string[], int> Worth)> _lists = new()
    {
        ["helpers against a boss"] = (() => new GuildBossPage(), GuildBossPage.Contributions, () => SceneObject.FindAll<GuildBossEncounterDamageLeaderboardEntryWidget>(), words => int.Parse(words[3], NumberStyles.AllowThousands, CultureInfo.InvariantCulture)),
        ["members of a guild"] = (() => new GuildsPage(), GuildsPage.Members, () => SceneObject.FindAll<GuildDetailsMemberElementWidget>(), words => RankOf(words[2]) * 100 + int.Parse(words[0])),
        ["members in a war"] = (() => new GuildWarsPage(), GuildWarsPage.Members, () => SceneObject.FindAll<GuildWarsWarStatusPopupMemberElement>(),
            words => (words[2].Contains("Enlisted") || words[2].Contains("Left") ? 0 : 1000) + RankOf(words[2]) * 100 + int.Parse(words[0])),
        ["letters"] = (() => new InboxesPage(), InboxesPage.Full, () => SceneObject.FindAll<InboxWidget>(), words => words.Contains("!") ? 9 - Array.FindIndex(["welcome", "portal", "second", "half"], words[0].StartsWith) : 0),
        ["rivals, below the best three of all seasons"] = (() => new PvpPage(), PvpPage.Ranking, () => SceneObject.FindAll<PvpLeaderboardElement>().OrderByDescending(it => it.RectTransform.OnScreen().Y).Skip(3), words => int.Parse(words[2])),
        ["achievements"] = (() => new AchievementsPage(), AchievementsPage.Rich, () => SceneObject.FindAll<AchievementWidget>(), words => words.Any(word => word.EndsWith("Claim", StringComparison.Ordinal)) ? 1 : 0),
    };

    public static TheoryData<string> Names => [.. _lists.Keys];

    [Theory, MemberData(nameof(Names))]
    public void TheFirstRowsMatterMost(string name)
    {
        var (page, state, rows, worth) = _lists[name];
        page().Begin(state);
        _world.Wait();
        // Rows are put in order by their height on the screen, where a larger Y is higher up, so
        // the check doesn't rest on the order in which FindAll returns them.
        var values = rows().Where(it => it.SceneObject.ActiveInHierarchy).OrderByDescending(it => it.RectTransform.OnScreen().Center.Y)
            .Select(it => worth([.. it.GetInChildren<TextLabel>().Where(label => label.ActiveAndEnabled && label.Text != "").Select(label => label.Text)])).ToList();
        // Equal values would pass in whatever order they stood, so at least two different ones are
        // needed. An empty list fails here too.
        Assert.True(values.Distinct().Count() > 1);
        Assert.Equal(values.OrderDescending(), values);
    }

    /// <summary>
    /// Co Leader is asked first because it contains Leader as well and would otherwise get 4.
    /// Multiplied by 100, the rank outweighs a number below 100: a Co Leader with 20 is worth 320,
    /// an Officer with 60 only 260.
    /// </summary>
    private static int RankOf(string role) => role.Contains("Co Leader") ? 3 : role.Contains("Leader") ? 4 : role.Contains("Officer") ? 2 : 1;
}
