/*
 * Checks a configuration that was read successfully for values that break the game's rules, and
 * logs each finding as an error without changing or rejecting anything. Validate is the entry that
 * catches exceptions, while DoValidate lets them through to its caller. The summoning portals are
 * checked first, then the loot with its mercy tables and its cycles. Findings are logged through
 * Report, which adds the version of the configuration.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>Logs mistakes of a configuration that its classes accept but the game does not.</summary>
public sealed class GameConfigIntegrityValidator(GameConfigDto gameConfigDto, string gameConfigVersion, IKalnLogger logger)
{
    /// <summary>Never throws.</summary>
    public void Validate()
    {
        try
        {
            DoValidate();
        }
        catch (Exception exception)
        {
            // Reached, for example, when a whole section is missing and its null is read. The
            // checks that come after that point are skipped.
            logger.Log("EXCEPTION WHEN TRYING TO VALIDATE CONFIG: " + exception, LogTopic.Configuration, LogLevel.Error);
        }
    }

    public void DoValidate()
    {
        ValidateSummoningPortals();
        ValidateLoot();
    }

    public void ValidateLoot()
    {
        foreach (var (id, table) in gameConfigDto.loot.dropTables)
        {
            // The mercy rules concern only tables of this type, whereas the search for cycles
            // below follows all tables.
            if (table.type == "mercy") ValidateMercy(id, table);
        }
        foreach (List<string> cycle in FindCycles()) Report($"Found droptables that lead back to themselves: {string.Join(" -> ", cycle)}");
    }

    private void ValidateSummoningPortals()
    {
        const string Portal = "[Summoning portal config]";
        // Counts the portals that are open without a live event.
        int always = 0;
        foreach (var (id, portal) in gameConfigDto.summoningPortal)
        {
            if (!portal.liveEventRequired) always++;
            ValidateCost(portal.preferredCost, "preferredCost for " + id);
            ValidateCost(portal.fallbackCost, "fallbackCost for " + id);
        }
        if (always != 2)
        {
            Report($"{Portal} There needs to be exactly 2 summoning portal configs with that has liveEventRequired != true. Currently there are {always}");
        }

        // The order of the checks matters: Single throws unless there is exactly one entry, so it
        // may run only after the other counts are ruled out. A cost of 0 for one resource is
        // reported as 0, while two entries are reported only for their number.
        void ValidateCost(Dictionary<string, int>? cost, string hint)
        {
            if (cost == null || cost.Count == 0) Report($"{Portal} cost empty for {hint}");
            else if (cost.Count > 1) Report($"{Portal} has more than one cost for {hint}");
            else if (cost.Values.Single() == 0) Report($"{Portal} one of the costs are set to 0 for {hint}");
        }
    }

    private void ValidateMercy(string id, DropTableConfigDto table)
    {
        // The checks below read table.mercy, so a table without it is reported once and left.
        if (table.mercy == null)
        {
            Report($"Found droptable {id} with type 'mercy' but had empty mercy config");
            return;
        }
        if (string.IsNullOrWhiteSpace(table.mercy.counterName)) Report($"Found mercy droptable {id} with null or empty mercy.counterName");
        if (table.mercy.threshold < 1) Report($"Found mercy droptable {id} mercy.threshold <1. It needs to be 1 or more.");
        if (!table.rewards.Exists(reward => reward.isMercyTarget)) Report($"Found mercy droptable {id} without any mercy targets specified.");
        // A missing adjustment counts like 0. One reward with any other value, even a negative
        // one, is enough.
        if (!table.rewards.Exists(reward => reward.mercyWeightAdjustment is not (null or 0)))
        {
            Report($"Found mercy droptable {id} without any mercy weight adjustment specified.");
        }
    }

    /// <summary>Finds drop tables that contain each other: rolling them would never end.</summary>
    private List<List<string>> FindCycles()
    {
        List<List<string>> cycles = [];
        // Tables whose entries were followed to the end. Skipping them avoids repeated work on
        // shared tables and keeps a cycle from being reported again from another start.
        HashSet<string> done = [];
        // The tables from the start of the search down to the current one, in order. It is empty
        // again after each search from the loop below.
        List<string> path = [];
        foreach (string id in gameConfigDto.loot.dropTables.Keys) Visit(id);
        return cycles;

        void Visit(string id)
        {
            int start = path.IndexOf(id);
            // The table is already on the path, so the part from its first place on is the cycle.
            // With the path a, b, c and an entry of c that leads to b, start is 1 and the result
            // is b, c, b; a only leads there and is left out.
            if (start >= 0) cycles.Add([.. path[start..], id]);
            // Ends the recursion at a closed cycle, at a finished table and at an id that has no
            // table.
            if (start >= 0 || done.Contains(id) || !gameConfigDto.loot.dropTables.TryGetValue(id, out DropTableConfigDto? table)) return;
            path.Add(id);
            foreach (KalnRewardConfigDto entry in table.rewards)
            {
                // Only entries of this type name another table, and reward is then its id.
                if (entry.type == "dropTable") Visit(entry.reward);
            }
            // The table must leave the path before its siblings are visited. If a contains b and
            // c, and c contains b as well, b would otherwise still be on the path and be taken for
            // a cycle.
            path.RemoveAt(path.Count - 1);
            done.Add(id);
        }
    }

    private void Report(string finding) => logger.Log($"Error when validating config [{gameConfigVersion}]: {finding}", LogTopic.Configuration, LogLevel.Error);
}
