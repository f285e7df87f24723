namespace KalnMeta;

/// <summary>Battle tokens of live events.</summary>
public interface ILiveEventsStaminaProgression;
