/*
 * Streams a world's sound to the audio device. Open starts a stream whose callback, Fill, runs on
 * the library's audio thread and pulls samples from the world's Mixer. The two threads share only
 * _source, where null means silence.
 */
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Engine;

namespace Draw;

/// <summary>Plays the sounds of a world on the loudspeakers.</summary>
internal static unsafe class SoundOutput
{
    private const int Rate = 44100;
    private static volatile Mixer? _source;
    private static AudioStream _stream;

    public static void Open(World world)
    {
        if (HasDevice()) Raylib.InitAudioDevice();
        if (!Raylib.IsAudioDeviceReady())
        {
            Console.Error.WriteLine("There is no sound device; the game is silent.");
            return;
        }
        _source = world.Part<Mixer>();
        _stream = Raylib.LoadAudioStream(Rate, 32, 2);
        Raylib.SetAudioStreamCallback(_stream, &Fill);
        Raylib.PlayAudioStream(_stream);
    }

    public static void Close()
    {
        // Callbacks that start after this write silence while the stream is taken down.
        _source = null;
        if (!Raylib.IsAudioDeviceReady()) return;
        Raylib.UnloadAudioStream(_stream);
        Raylib.CloseAudioDevice();
    }

    /// <summary>Whether the machine can play sound. Without a device the library would take a silent one, after many complaints.</summary>
    private static bool HasDevice()
    {
        if (!OperatingSystem.IsLinux()) return true;
        var run = Environment.GetEnvironmentVariable("XDG_RUNTIME_DIR") ?? "";
        // The directory test comes first because enumerating a missing directory throws; pcm*p
        // matches playback devices such as pcmC0D0p.
        return Environment.GetEnvironmentVariable("PULSE_SERVER") is { Length: > 0 } || File.Exists(Path.Combine(run, "pulse", "native")) || File.Exists(Path.Combine(run, "pipewire-0"))
            || Directory.Exists("/dev/snd") && Directory.EnumerateFiles("/dev/snd", "pcm*p").Any();
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Fill(void* buffer, uint frames)
    {
        // A frame holds one float per channel, so 512 frames make 1024 samples.
        var samples = new Span<float>(buffer, (int)frames * 2);
        // The field is read once into a local, so Close cannot null it between test and call.
        if (_source is { } mixer) mixer.Mix(samples, Rate);
        else samples.Clear();
    }
}
