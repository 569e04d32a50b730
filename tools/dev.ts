import { spawn } from 'node:child_process';

// The server starts anew when its code changes, the page reloads when the client's does.

const commands = [
  'node --watch-path=server --watch-path=model server/main.ts',
  'ng serve --port 4200 --host 127.0.0.1',
];
const children = commands.map((command) => spawn(command, { shell: true, stdio: 'inherit' }));
console.log('The page with live reload: http://localhost:4200');
for (const child of children) child.once('exit', () => children.forEach((other) => other.kill()));
