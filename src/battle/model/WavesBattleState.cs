using Newtonsoft.Json;

namespace KalnBattle;

/// <summary>What a battle against waves hands to the meta game when it ends.</summary>
public class WavesBattleState
{
    /// <summary>The player's heroes that were not drafted yet.</summary>
    public List<string> RemainingDraftableHeroes = [];
    public List<WavesHero> Heroes = [];
    public List<WaveState> Waves = [];

    [JsonIgnore] public int DefeatedWavesCount => Waves.Count(wave => wave.IsDefeated);
}

public class WavesHero
{
    public string UnitId = "";
    public bool IsAlive;
}

public class WaveState
{
    public bool IsDefeated;
    public List<string> UnitsKilled = [];
}
