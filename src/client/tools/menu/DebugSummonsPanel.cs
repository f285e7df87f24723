namespace KalnClient;

/// <summary>Changes the number of summons without a hero, with or without a server.</summary>
public sealed class DebugSummonsPanel : DebugPanel
{
    private const int MostMisses = 50;

    public override string Name => "Summons without a hero";
    public override int Order => 14;
    public override bool IsThere => !IsInBattle;

    public override IEnumerable<DebugElement> Elements => Counters.Select(it => new DebugNumber(it, 0, MostMisses, () => Menus.Player.LootProgression.GetMercyMisses(it), misses =>
    {
        Menus.Player.LootProgression.CheatSetMercyState(it, misses);
        Local.Keep();
        Menus.Refresh();
    }));

    /// <summary>The names of the counters after which a reward is certain.</summary>
    private static IEnumerable<string> Counters => (Globals.Get()?.gameConfigData?.gameConfigDto?.loot.dropTables.Values.Select(table => table.mercy?.counterName).OfType<string>() ?? []).Distinct();
}
