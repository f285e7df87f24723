namespace KalnMeta;

/// <summary>The event on the home screen.</summary>
public interface IHomeScreenEventProgression;
