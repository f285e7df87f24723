namespace KalnMeta;

/// <summary>Survival battles of live events.</summary>
public interface ILiveEventsSurvivalModuleProgression;
