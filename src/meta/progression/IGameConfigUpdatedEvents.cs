namespace KalnMeta;

public interface IGameConfigUpdatedEvents
{
    /// <summary>Raised after every progression has the new configuration.</summary>
    event Action OnPostGameConfigUpdate;
}
