#nullable disable annotations
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>One moment that sounds.</summary>
public sealed class SoundEvent : Asset
{
    public string wwiseEvent;
}

/// <summary>What the player is doing, which decides what is heard.</summary>
public enum SoundContext
{
    Splash = 0,
    Always = 1,
    Shop = 2,
    SummonPopup = 3,
    SummonSequence = 4,
    Collection = 5,
    Quest = 6,
    Campaign = 7,
    GuildBoss = 8,
    Battle = 9,
    ChestOpening = 10,
    HeroDetails = 11,
    Guilds = 12,
    Loading = 13,
    Popup = 14,
    ActiveBattle = 15,
    DialoguePopup = 16,
    HeroSequence = 17,
    Home = 18,
    PowerLevelUp = 19,
    OnslaughtBattle = 20,
    SeasonEnd = 21,
    SalvageRunBattle = 22,
    LegendaryEventBattle = 23,
    GuildWarsWarView = 24,
}

public enum SoundCategory { Effect = 0, Music = 1, Ambience = 2 }

/// <summary>The one player of all sounds; what happens has a method, what it sounds like is told by the sound set-up.</summary>
public class SoundPlayer
{
    /// <summary>None until the application has made one.</summary>
    public static SoundPlayer Instance { get; protected set; }

    public virtual void OnEnterContext(SoundContext context) { }
    public virtual void OnExitContext(SoundContext context) { }
    public virtual void StopPlaying(SoundCategory category) { }
    public virtual void PlayMusic(SoundEvent soundEvent) { }
    public virtual void PlaySfx(SoundEvent soundEvent) { }
    public virtual void OnUnitDeploy() { }
    public virtual void OnUnitRemoved() { }
    public virtual void OnUnitSelected() { }
    public virtual void OnUnitDeselected() { }
    public virtual void OnUnitKilled() { }
    public virtual void OnOnslaughtSpawnEnemyInCastle() { }
    public virtual void OnOnslaughtClearedWave() { }
    public virtual void OnOnslaughtDraftMenuOpen() { }
    public virtual void OnGuildBossTurnCounter() { }
    public virtual void OnTreasureBeachLootFlying() { }
    public virtual void OnTreasureBeachLootBagAnimation() { }
    public virtual void OnBlock() { }
    public virtual void OnCrit() { }
    public virtual void OnOverkill(SoundEvent overkillSound) { }
    public virtual void PlayWinMusic() { }

    /// <summary>There is one for each number of stars from 1 to 3, and none for others.</summary>
    public virtual void PlayWinJingle(int stars) { }

    /// <summary>With the music of a defeat.</summary>
    public virtual void PlayLoseJingle() { }
    public virtual void OnVictoryStar() { }
    public virtual void OnBattleEndReward() { }
    public virtual void OnRaid() { }
    public virtual void OnRaidShort() { }
    public virtual void OnHeroLevelUp() { }
    public virtual void OnMeterFilledUp() { }
    public virtual void OnMeterFinishedFilling() { }
    public virtual void OnEnterTile(UnitMovementType movementType, int style, int variation, string tileId) { }
}

/// <summary>A sound that can be ended.</summary>
public sealed class StoppableSound;

/// <summary>Plays a sound from a template.</summary>
public sealed class PlaySoundEffect : Behaviour;
