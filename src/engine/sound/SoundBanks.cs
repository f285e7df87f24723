namespace Engine;

/// <summary>Sound events by name. A bank file lists them, each with a recipe or samples. They end on time without a sound device too.</summary>
public static class SoundBanks
{
    public static void Load(string file, Action<bool> done) => throw Missing.Member();
    public static void Unload(string bank) => throw Missing.Member();
    public static bool OutputPaused { get => throw Missing.Member(); set => throw Missing.Member(); }

    /// <summary>0 when no loaded bank has the event.</summary>
    public static uint Post(string soundEvent, SceneObject emitter, Action? ended) => throw Missing.Member();
    public static void Stop(uint playing, int fadeMs) => throw Missing.Member();
    public static void SetParameter(string name, float value) => throw Missing.Member();
    public static void SetState(string group, string state) => throw Missing.Member();
}
