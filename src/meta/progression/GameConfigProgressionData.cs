namespace KalnMeta;

/// <summary>The configuration that the server last chose for the player.</summary>
public class GameConfigProgressionData : GameConfigStateDto, ISavedRecord
{
    public void Reset() => (multiHashVersion, gameConfigVersion, variations) = (null, null, null);
}
