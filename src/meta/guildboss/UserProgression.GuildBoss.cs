/*
 * Creates the guild boss progression on first access, keeps it, and gives Make the hooks to start,
 * configure and reset it.
 */
namespace KalnMeta;

public partial interface IPlayerFeatures
{
    IGuildBossProgression guildBossProgression { get; }
}

public partial class UserProgression
{
    /// <summary>
    /// The inputs of Init are read when Start runs, not when the object is created.
    /// </summary>
    public IGuildBossProgression guildBossProgression => field ??= Make(
        () => new GuildBossProgression(),
        it => new()
        {
            Start = () => it.Init(
                Data.guildBoss, Guilds, _rules.Global.guildBoss, Config.globalValues, Config.battles.guildBoss, new GameRoundGenerator(), _services,
                BattleServices, playerProgression, _rules.Global.guildBoss?.misc, HeroReleaseEventProgression, FeatureUnlocker),
            Config = config => it.UpdateConfig(config.globalValues, config.battles.guildBoss),
            GlobalConfig = config => it.UpdateGlobalConfig(config.guildBoss),
            Reset = it.Reset,
        });
}
