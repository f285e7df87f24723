return Kaln.CommandLine.Run(args);
