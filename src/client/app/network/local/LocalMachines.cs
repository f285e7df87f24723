/*
 * Answers the three requests of the machines of war event: choosing a machine, starting a run on
 * one of its tiers, and claiming a chest. The maps come from the event's content module, while the
 * chosen machine, the tier and earlier progress come from the player's saved data. Starting a run
 * stores its key in the context, and a later claim uses that key to record the chest, so that the
 * next start of the same run can list it as claimed.
 */
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>The event with machines of war. Its maps are in the content, and the heroes keep their wounds until the end of the run.</summary>
public sealed class LocalMachines : ILocalFeature
{
    /// <summary>
    /// The first entry maps a run key, made of event, machine and tier, to the indexes of its
    /// claimed chests. The second holds the key of the run started last.
    /// </summary>
    private const string ChestsKey = "machineChests", RunKey = "machineRun";

    public IReadOnlyList<string> Events => ["SELECT_MOW_EVENT_UNIT", "START_MOW_EVENT_RUN", "CLAIM_MOW_EVENT_TIERED_REWARD"];

    public object? Answer(string type, JObject data, LocalContext context)
    {
        var run = LocalLiveEvents.GetVisible(context).FirstOrDefault(run => run.Id.GetStringValue() == (string?)data["liveEventId"]) ?? throw new LocalRefusal("no_such_event");
        var saved = context.Save.liveEvents.GetLiveEvent(run.Id)?.GetComponent<MachinesOfWarEventModuleData>();
        var module = run.GetModule(LiveEventModuleType.MowEvent);
        if (type == "SELECT_MOW_EVENT_UNIT") return new SelectMowEventUnitResponseDto { battleConfigForSelectedMowV2 = GetMaps(module, (string?)data["unitId"]) };

        // A tier in the request comes before the one in the saved data.
        var (tier, claimed) = ((int?)data["tier"] ?? saved?.selectedTier, context.Get<Dictionary<string, List<int>>>(ChestsKey) ?? []);
        var key = $"{run.Id.GetStringValue()}/{saved?.selectedUnitId}/{tier}";
        if (type == "CLAIM_MOW_EVENT_TIERED_REWARD")
        {
            // A chest pays only once, however often the player takes this way. He may have left the run before the event arrives here.
            key = context.Get<string>(RunKey) ?? key;
            // Distinct lets a repeated claim leave the list as it was.
            claimed[key] = [.. (claimed.GetValueOrDefault(key) ?? []).Append((int?)data["chestIndex"] ?? 0).Distinct()];
            // Writing drops the chests of other events, so the stored data doesn't grow from event
            // to event.
            context.Set(ChestsKey, claimed.Where(it => it.Key.StartsWith(run.Id.GetStringValue()!, StringComparison.Ordinal)).ToDictionary());
            return null;
        }
        // Without saved data or a chosen machine, GetMaps refuses. A missing tier becomes -1,
        // which finds no element and is refused here. The code below relies on both being present.
        if (GetMaps(module, saved?.selectedUnitId).ElementAtOrDefault(tier ?? -1) is not { mapNodes: { } nodes, battles: { } battles }) throw new LocalRefusal("no_such_tier");
        var track = saved!.mowConfig!.mows!.Find(it => it.unitId == saved.selectedUnitId)!;
        var units = ContentBattles.CreateUnitProgression(context.Content, context.Save.units);
        var known = saved.eventProgress?.Find(it => it.unitId == saved.selectedUnitId)?.tiers?.ElementAtOrDefault(tier!.Value)?.levelsV2;
        // Stored only after the checks above, so a refused start leaves the key of the earlier run
        // in place.
        context.Set(RunKey, key);
        return new StartMowEventRunResponseDto
        {
            claimedTieredRewards = claimed.GetValueOrDefault(key) ?? [],
            levels = [.. nodes.OfType<MowEventBattleNodeDto>().Select(node => new BattleLevelProgressDto
            {
                nodeIndex = node.index, level = known?.GetValueOrDefault(node.index) ?? new(),
                enemies = MachinesOfWarEventProgression.GetUnhurt(battles.Find(battle => battle.battleId == node.battleId)!.enemies, units),
            })],
            units = [.. units.GetUnlockedUnits().Where(unit => track.allowedFactions!.Contains(unit.GetProperties().FactionId ?? "")).Select(unit =>
            {
                // The tier's rarity limits how far a hero's progress counts, so health and power
                // are taken from the capped unit and not from the hero himself.
                UnitModelCappedAtProgressionIndex capped = new(units, unit, track.tiers![tier!.Value].rarity);
                // Serves as both the maximum and the remaining health, so each start of a run
                // sends the heroes unhurt.
                var health = capped.GetStats().Health;
                return new UnitStateDto { unitInfo = new(capped), maxHp = health, remainingHp = health, power = capped.GetPower() };
            })],
        };
    }

    /// <summary>
    /// The list holds one entry for each tier, in order, and Answer picks from it by index. An
    /// unknown machine, a missing module and a missing ID all end in the same refusal.
    /// </summary>
    private static List<MowTierBattlesConfigV2Dto> GetMaps(JObject? module, string? unitId) =>
        (unitId == null ? null : module?["$maps"]?[unitId])?.ToObject<List<MowTierBattlesConfigV2Dto>>(ServerJson.Serializer) ?? throw new LocalRefusal("no_such_machine");
}
