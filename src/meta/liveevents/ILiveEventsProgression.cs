namespace KalnMeta;

/// <summary>All live events of the player.</summary>
public interface ILiveEventsProgression;
