/*
 * Checks the battles of the waves and of the treasure beach in the JSON alone, selecting both
 * kinds with one path where they share a rule. Each battle needs a known board, valid rewards and
 * enemies, and waves in rising rounds. Enemies, rewards and chests are handed to the same helpers
 * that campaigns and loot use.
 */
using KalnBattle;
using Newtonsoft.Json.Linq;

namespace KalnMeta;

public sealed partial class ContentCheck
{
    /// <summary>The battles of the waves and of the treasure beach.</summary>
    private void CheckTracks()
    {
        JToken battles = _files.Game["battles"]!;
        foreach (JToken level in battles.SelectTokens("waves.levels[*]")) CheckChest(level["chestId"] ?? level, new((string?)level["chestId"]));
        foreach (JToken track in battles.SelectTokens("['waves','treasureBeach'].tracks[*]"))
        {
            if (!GrandAlliance.GrandAlliances.Contains((string?)track["allowedGrandAlliance"] ?? "")) _files.Report(track["allowedGrandAlliance"] ?? track, "it is open to no alliance");
        }
        foreach (JToken battle in battles.SelectTokens("['waves','treasureBeach'].tracks[*].tiers[*].battles[*]"))
        {
            if (!_content.Boards.Exists(board => board.Id == (string?)battle["BoardId"])) _files.Report(battle["BoardId"] ?? battle, $"there is no board '{battle["BoardId"]}'");
            CheckRewards(battle["oneTimeRewards"] ?? new JArray());
            // Rounds must start at 1 or later and rise: for 1, 3, 3 the last wave is reported. A
            // wave without a round counts as 0 and is reported too.
            int last = 0;
            foreach (JToken wave in battle["waves"] ?? new JArray())
            {
                int round = (int?)wave["round"] ?? 0;
                if (round <= last) _files.Report(wave, "it must come in a later round than the one before");
                last = round;
                foreach (JToken enemy in wave.SelectTokens("enemies.*[*]")) CheckEnemy((string)enemy!, enemy);
                foreach (JToken rewards in wave.SelectTokens("rewards.*")) CheckRewards(rewards);
            }
            if (last == 0) _files.Report(battle, "it has no waves");
        }
        // Only the treasure beach has this number. A missing one counts as 0.
        foreach (JToken encounter in battles.SelectTokens("treasureBeach.tracks[*].tiers[*].battles[*]"))
        {
            if (((int?)encounter["damageToNextEncounter"] ?? 0) < 1) _files.Report(encounter, "its damageToNextEncounter must be more than 0");
        }
    }
}
